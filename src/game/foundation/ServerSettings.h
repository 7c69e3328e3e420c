#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/util/Result.h"

#include <QString>

#include <map>

// Which of the maker's back ends the game talks to.
NAMED_ENUM(Environment, Dev, Test, Production)

// What the signatures of the web calls are made with. The values are shared with the servers and stand in no source.
NAMED_ENUM(Salt, Login, FraudCheck, PaymentInfo, DailyBonus, PartnerLink, RewardedVideo, DeviceIdentity, Tournament)

// Addresses, salts and keys of the servers: those of the stand-in, or what a settings file names.
struct ServerSettings {
    std::map<Environment, QString> WebUrls; // scheme and host, without a slash behind them
    std::map<Salt, QString> Salts;
    QString WebSiteUrl; // the maker's public one, with a slash behind it
    QString CustomerSupportUrl;
    QString PlatformUrl;         // the maker's services for all of its games, with a slash behind it
    QString PlatformExternalUrl; // the same; there a token that the maker gave elsewhere becomes a session
    int64_t AppId = 0;           // at the platform
    QString HeartbeatAppId;      // of the application there that counts what others report
    QString StorePublicKey;      // the application's at the platform's store, which signs receipts
    QString PromoToken;          // of the gift by which testers try out links
    QString FeedbackAddress;     // of letters that no player has written

    // A JSON file with these names: {"WebUrls": {"Production": "https://…"}, "Salts": {"Login": "…"}, "AppId": 7, …}.
    // The error is a sentence for whoever wrote the file.
    static Result<QString, ServerSettings> FromFile(const QString& path);

    QString WebUrl(Environment environment) const {
        const auto url = WebUrls.find(environment);
        return url == WebUrls.end() ? QString() : url->second;
    }
    QString SaltOf(Salt salt) const {
        const auto value = Salts.find(salt);
        return value == Salts.end() ? QString() : value->second;
    }
};
