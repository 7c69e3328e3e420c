#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

#include <map>
#include <vector>

// Where a link leads. Those from `LocalRisky` on name a screen.
NAMED_ENUM(DeepLinkType, None, General, BuyChips, Promo, Pepsi, LocalRisky, LocalVorid51, LocalTournamentSoloNoInc,
           LocalTournamentSoloInc, LocalTournamentTeam, LocalBuyTickets, LocalBuyChips, LocalSocial, LocalBuySocial,
           LocalSocialInbox, LocalSocialGameInvite, LocalSpinWheel)

// A link that steers the game from outside. It comes as text that anybody may have written:
//
//     halvard-pellora://local_link?navigate=risky
//     https://…/deeplink/local_link?navigate=social&password=1234
struct DeepLink {
    using Values = std::map<QString, QString>;

    DeepLinkType Type = DeepLinkType::None;
    bool IsLocal = false; // it leads to a screen, maybe an unknown one
    Values Parameters;

    static std::optional<DeepLink> Of(const QString& url); // nothing if it means nothing to the game
    static QString Loggable(const QString& url);           // without what opens a gift or a table
    QString LoggableParameters() const;

    static QString To(DeepLinkType screen, const QString& more = {});
    // A link for other people, who may not have the game yet.
    static QString Shared(const QString& host, const std::vector<std::pair<QString, QString>>& parameters);
};
