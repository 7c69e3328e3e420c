#pragma once

#include "standin/Desk.h"

// What the web service pays for a video, and the games that one brings.
class AdsDesk : public Desk {
public:
    explicit AdsDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;

private:
    JsonObject Pay(Account& account);
    bool HasVideos() const;
    std::chrono::seconds Pause() const; // until the next video; shorter where nobody takes his time

    std::map<int64_t, int> _giftGames; // since the login
};
