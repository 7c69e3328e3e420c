#pragma once

#include "standin/Desk.h"

// The Social Pack: a new player has a trial waiting, later it is sold.
class SocialPackageDesk : public Desk {
public:
    static constexpr int64_t Gift = 20'000; // chips; a reminder promises the same with the next pack

    explicit SocialPackageDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    void OnWebLogin(Account& account, JsonObject& answer) override;
    void OnGameStarted(const ServerTable& table, const std::vector<Account*>& players) override;

    bool IsActive(const Account& account) const;
    void Activate(Account& account) const;             // when it was paid
    void Extend(Account& account, int64_t days) const; // when they were won

private:
    JsonObject Tell(const Account& account) const;
    JsonObject ApplyTrial(Account& account);
    JsonObject Convert(Account& account, const HttpRequest& request);
    void Extend(Account& account, const QString& type, int64_t days, int32_t sold) const;
    QString OfferFor(const Account& account) const;

    bool _hasBegun = false;
};
