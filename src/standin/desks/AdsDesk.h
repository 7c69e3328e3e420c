#pragma once

#include "standin/Desk.h"

// What the web service pays for a video, the games that one brings, and how players are asked for consent.
class AdsDesk : public Desk {
public:
    explicit AdsDesk(GameServer& server);

    static std::vector<DeskWord> Words();
    static constexpr auto Token = "anonymous session"; // at the ads SDK
    static constexpr auto Controller = "test";         // of a consent that was given on another device

    bool Handle(Session& session, const Envelope& request) override;
    void OnWebLogin(Account& account, JsonObject& answer) override;
    void OnLogin(Account& account, LoginResponse& answer) override;
    void OnGameStarted(const ServerTable& table, const std::vector<Account*>& players) override;
    std::optional<HttpResponse> HandleReport(const HttpRequest& request, const QByteArray& body) override;

    void OnWatched(const QString& xid); // to the end

private:
    JsonObject Pay(Account& account);
    bool HasVideos() const;
    std::chrono::seconds Pause() const;

    std::map<int64_t, int> _watched;   // and not paid yet, by account
    std::map<int64_t, int> _giftGames; // since the login
    bool _hasFailed = false;
};
