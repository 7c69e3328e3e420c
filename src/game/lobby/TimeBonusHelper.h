#pragma once

#include "game/connection/GameService.h"
#include "game/lobby/TimeBonusPhase.h"

// The chest that fills up while the player plays. A time of waiting runs on between the games.
class TimeBonusHelper {
public:
    explicit TimeBonusHelper(GameService& game);

    const std::optional<TimeBonusPhase>& Phase() const { return _phase; }
    void PhaseForBonusChest(const std::optional<BonusChestStatus>& status); // without one all stays as it is

    void StartTimeBonusPhase();
    void StopTimeBonusTimer();

    Event<> phaseChanged;         // the server has told of another phase
    Event<> OnFinishCurrentPhase; // the waiting is over: a game that is running starts the next one

private:
    void Finish();

    std::optional<TimeBonusPhase> _phase;
    Timer _end;

public:
    Lifetime lifetime;
};
