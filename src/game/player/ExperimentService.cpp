/*
 * Fetches the player's experiments from Yarb and hands each assignment to the object that keeps
 * its settings. A web login stores the player's id and starts a fetch, and a return to the game
 * repeats it only if `SetCcpaTrigger` has asked for that. `Apply` spreads a successful result and
 * then raises `OnExperimentsReady`. The stored id also guards the wait: an answer is dropped if
 * the id has changed or gone by the time it arrives.
 */
#include "game/player/ExperimentService.h"

#include "game/foundation/Logger.h"
#include "game/player/analytics/Analytics.h"

namespace {

constexpr auto ccpa = "ccpa_all_games";
constexpr auto ageGate = "regional_age_gate";
constexpr auto gameConfig = "pellora_game_config";
constexpr auto tapjoyPromo = "tapjoy_promo_multipliers";

constexpr auto minDailyGameCountKey = "interstitial_min_daily_game_count";
constexpr auto gameCountIntervalKey = "interstitial_game_count_interval";
constexpr auto dailyCapKey = "interstitial_daily_cap";
constexpr auto adFreePopupCapKey = "ad_free_popup_daily_cap";

// A missing variable and a text that is no number both give nothing, so callers can keep the value
// they have.
std::optional<int32_t> NumberIn(const YarbAssignment& assignment, const char* name) {
    const auto text = assignment.Variables.find(name);
    return text == assignment.Variables.end() ? std::nullopt : StringUtil::TryParseInvariant<int32_t>(text->second);
}

// Whatever is neither `Dev` nor `Test` counts as production.
YarbEnvironment GetYarbEnvironment(Environment environment) {
    return environment == Environment::Dev    ? YarbEnvironment::Development
           : environment == Environment::Test ? YarbEnvironment::Staging
                                              : YarbEnvironment::Production;
}

} // namespace

// The intervals and the cap for interstitials start from what an earlier assignment has stored, so
// they hold before a fetch has ended. Without stored values they are 2, 2 and 5.
GameConfigExperiment::GameConfigExperiment(Prefs& prefs)
    : InterstitialMinDailyGameCount(prefs.GetInt(minDailyGameCountKey, 2)),
      InterstitialGameCountInterval(prefs.GetInt(gameCountIntervalKey, 2)),
      InterstitialDailyCap(prefs.GetInt(dailyCapKey, 5)),
      _prefs(prefs) {}

void GameConfigExperiment::Update(const YarbAssignment& assignment) {
    // Each name serves twice, as the variable in the assignment and as the key in the preferences.
    // Renaming one would lose the stored value as well.
    for (const auto& [name, value] : {std::pair(minDailyGameCountKey, &InterstitialMinDailyGameCount),
                                      {gameCountIntervalKey, &InterstitialGameCountInterval},
                                      {dailyCapKey, &InterstitialDailyCap},
                                      {adFreePopupCapKey, &AdFreePopUpDailyCap}}) {
        // An assignment may carry only some of the variables; the others keep their value and
        // their stored entry.
        if (const auto number = NumberIn(assignment, name)) {
            *value = *number;
            _prefs.SetInt(name, *number);
        }
    }
    Logger::Info(QString("[GameConfigExperiment] Updated InterstitialMinDailyGameCount: %1, "
                         "InterstitialGameCountInterval: %2, InterstitialDailyCap: %3, AdFreePopUpDailyCap: %4")
                     .arg(InterstitialMinDailyGameCount)
                     .arg(InterstitialGameCountInterval)
                     .arg(InterstitialDailyCap)
                     .arg(AdFreePopUpDailyCap));
}

void TapjoyPromoMultipliersExperiment::Update(const YarbAssignment& assignment) {
    const auto currency = assignment.Variables.find("currency_type");
    // The currency may come as the enumerator's name or as its number in text. A text that fits
    // neither leaves the present currency in place.
    for (const EnumName& each : EnumNames(::TapjoyPromoCurrencyType())) {
        const auto type = static_cast<::TapjoyPromoCurrencyType>(each.value);
        if (currency != assignment.Variables.end()
            && (currency->second == NameOf(type) || currency->second == QString::number(each.value)))
            TapjoyPromoCurrencyType = type;
    }
    TapjoyPromoMultiplierAmount = NumberIn(assignment, "multiplier").value_or(TapjoyPromoMultiplierAmount);
    Logger::Info(
        QString("[TapjoyPromoMultipliersExperiment] Updated Tapjoy Promo: Currency Type: %1, Multiplier Amount: %2")
            .arg(NameOf(TapjoyPromoCurrencyType))
            .arg(TapjoyPromoMultiplierAmount));
}

ExperimentService::ExperimentService(YarbService& yarb, AgeGateExperiment& ageGate, Prefs& prefs,
                                     Environment environment)
    : CcpaExperiment(prefs),
      GameConfigExperiment(prefs),
      _yarb(yarb),
      _ageGate(ageGate),
      _environment(GetYarbEnvironment(environment)) {}

void ExperimentService::OnWebLoginCompleted(int64_t xid) {
    _xid = xid;
    FetchExperiments();
}

void ExperimentService::OnApplicationFocusChange(bool hasFocus) {
    // The order of the test matters: the wish is used up only when focus comes back, not when it
    // is lost. One trigger gives one fetch, however often the player switches afterwards.
    if (hasFocus && std::exchange(_isCcpaRefetchWanted, false))
        FetchExperiments();
}

Task<void> ExperimentService::FetchExperiments() {
    if (!_xid)
        co_return;
    // A copy, because `_xid` can change during the wait. If player 7 logs out and player 8 logs
    // in, 8 is compared with 7 and the late answer is dropped. After a logout `_xid` is empty,
    // which is unequal too; `Apply` relies on this when it dereferences `_xid`.
    const int64_t xid = *_xid;
    const AssignmentsResult result =
        co_await _yarb.Assignments({.Experiments = {ccpa, ageGate, gameConfig, tapjoyPromo},
                                    .Attributes = _ageGate.Attributes(),
                                    .Environment = _environment});
    if (_xid != xid)
        co_return; // the player has left; those of the next player are or will be on their way
    if (result.IsSuccessful()) {
        Apply(result);
        co_return;
    }
    Logger::Info("Yarb Query Failed");
    if (!result.Info().Message().isEmpty())
        Analytics::Track({.Counter = "compliance_age_gate_error", .Kingdom = result.Info().Message()});
    _ageGate.Update(); // nobody waits any longer
}

void ExperimentService::Apply(const AssignmentsResult& result) {
    const auto& all = result.Value();
    // Gives null both for an experiment that is absent and for one that failed. The pointer leads
    // into `result`, so it must not be kept beyond this call.
    const auto find = [&all](const char* name) {
        const auto found = all.find(name);
        return found != all.end() && found->second.IsSuccessful() ? &found->second.Value() : nullptr;
    };
    // Failed assignments are in the map too, hence the default instead of `Value()`.
    for (const auto& [name, assignment] : all)
        Logger::Info("Yarb Experiment - " + name + " - " + assignment.SuccessOrDefault().Variant);
    // Privacy choice and age gate are told in either case, with null or empty values if nothing
    // came. The two experiments below are skipped instead and keep their earlier settings.
    CcpaExperiment.Update(find(ccpa), *_xid);
    if (const auto* assignment = find(ageGate))
        _ageGate.Update(assignment->Variables, assignment->Variant, *_xid);
    else
        _ageGate.Update({}, {}, *_xid);
    if (const auto* assignment = find(gameConfig))
        GameConfigExperiment.Update(*assignment);
    if (const auto* assignment = find(tapjoyPromo))
        TapjoyPromoMultipliersExperiment.Update(*assignment);
    // Set before the event, so that a handler asking `AreExperimentsReady` already gets true.
    _areExperimentsReady = true;
    OnExperimentsReady.Raise();
}
