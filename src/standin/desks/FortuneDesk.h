#pragma once

#include "game/foundation/web/FortuneTellerRecords.h"
#include "standin/Desk.h"

// How far a player is with the fortune teller. Times are seconds of the wall clock.
struct FortuneBook {
    int64_t End = 0; // of the fortune teller's visit
    int32_t State = static_cast<int32_t>(UserServerState::OnJoin);
    int32_t Step = 1;
    int32_t FakeOkey = -1; // the cup that has shown it in this step
    int32_t Retries = 0;
    int32_t Fortunes = 0;
    int64_t RestEnd = 0;
    std::vector<int64_t> Won; // by the number of the reward

    FIELDS(End, State, Step, FakeOkey, Retries, Fortunes, RestEnd, Won)
};

// The fortune teller: three cups, 25 steps, and a rest after each fortune.
class FortuneDesk : public Desk {
public:
    explicit FortuneDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    void OnWebLogin(Account& account, JsonObject& answer) override;

private:
    // Nothing for what may not be done now.
    using Action = bool (FortuneDesk::*)(Account& account, FortuneBook& book);

    void Add(const QString& path, Action action);
    FortuneBook Open(const Account& account) const;
    FortuneTellerDetailsResponse Tell(const FortuneBook& book) const;
    JsonObject AsJson(const FortuneBook& book) const;
    JsonObject Summary(const Account& account) const;
    JsonObject SelectCup(Account& account, int32_t index);
    FortuneTellerRewardData Draw(int32_t step);

    bool Look(Account& account, FortuneBook& book);
    bool Join(Account& account, FortuneBook& book);
    bool Retry(Account& account, FortuneBook& book);
    bool Leave(Account& account, FortuneBook& book);
    bool LeaveToCollect(Account& account, FortuneBook& book);
    bool LeaveSpinWheel(Account& account, FortuneBook& book);
    bool SkipRest(Account& account, FortuneBook& book);
    JsonObject Collect(Account& account);
    void Rest(FortuneBook& book) const;

    bool _hasBegun = false;
    int _cups = 0; // chosen in this run
};
