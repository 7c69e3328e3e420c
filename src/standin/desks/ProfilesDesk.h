#pragma once

#include "game/foundation/web/CatalogueRecords.h"
#include "game/messages/ProfileMessages.h"
#include "standin/Desk.h"

// Profiles, and what hangs on them: frames, gifts, achievements, the lists of the best, and reports about players.
class ProfilesDesk : public Desk {
public:
    explicit ProfilesDesk(GameServer& server);

    bool Handle(Session& session, const Envelope& request) override;
    void OnWebLogin(Account& account, JsonObject& answer) override;
    void OnGameOver(const ServerTable& table, const std::vector<GameResultPlayer>& players) override;

private:
    template <class Answer, class Profile> void TellProfile(Session& session, int64_t id);
    bool HandleChanges(Session& session, const Envelope& request);
    void OnTimeBonusClaimed(Session& session);
    void OnFrameChosen(Session& session, int64_t frame);
    void OnGiftSent(Session& session, const SendGiftRequest& request);

    UserAchievement AchievementsOf(const Account& account) const;
    void Progress(Account& account, const QString& title);
    Task<void> Reward(int64_t player, Achievement achievement);
    JsonObject Leaderboard() const;
};
