#pragma once

#include "game/foundation/ServerSettings.h"
#include "game/player/AgeGateExperiment.h"
#include "game/player/CcpaExperiment.h"

NAMED_ENUM(TapjoyPromoCurrencyType, chip, ticket)

// How often a player sees advertisements at the end of a game.
struct GameConfigExperiment {
    explicit GameConfigExperiment(Prefs& prefs);
    void Update(const YarbAssignment& assignment);

    int32_t InterstitialMinDailyGameCount; // games of the day without one
    int32_t InterstitialGameCountInterval; // games between two
    int32_t InterstitialDailyCap;
    int32_t AdFreePopUpDailyCap = 0; // how often a day the player is offered to play without them

private:
    Prefs& _prefs;
};

// What the offerwall pays at present. It is offered from a multiplier of 2 on.
struct TapjoyPromoMultipliersExperiment {
    void Update(const YarbAssignment& assignment);

    ::TapjoyPromoCurrencyType TapjoyPromoCurrencyType = ::TapjoyPromoCurrencyType::chip;
    int32_t TapjoyPromoMultiplierAmount = 0;
};

// What the maker tries out with this player. It is fetched after every web login; a fetch that fails changes nothing.
class ExperimentService {
public:
    ExperimentService(YarbService& yarb, AgeGateExperiment& ageGate, Prefs& prefs, Environment environment);

    void OnWebLoginCompleted(int64_t xid);
    void OnLogout() { _xid.reset(); }
    Task<void> FetchExperiments();

    // The player has opened the page that can forbid the use of personal data: the choice is fetched on the way back.
    void SetCcpaTrigger() { _isCcpaRefetchWanted = true; }
    void OnApplicationFocusChange(bool hasFocus);

    bool AreExperimentsReady() const { return _areExperimentsReady; }
    Event<> OnExperimentsReady; // after each fetch that succeeded

    ::CcpaExperiment CcpaExperiment;
    ::GameConfigExperiment GameConfigExperiment;
    ::TapjoyPromoMultipliersExperiment TapjoyPromoMultipliersExperiment;

private:
    void Apply(const AssignmentsResult& result);

    YarbService& _yarb;
    AgeGateExperiment& _ageGate;
    YarbEnvironment _environment;
    std::optional<int64_t> _xid; // of the player who is logged in
    bool _areExperimentsReady = false;
    bool _isCcpaRefetchWanted = false;

public:
    Lifetime lifetime;
};
