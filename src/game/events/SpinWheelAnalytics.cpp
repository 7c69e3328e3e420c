/*
 * Builds and sends the analytics events of a wheel. The trigger methods choose an event name, put
 * together units from the config last given to SetData, and pass both to Track, which adds the
 * common fields. That config is a copy, so SetData must come before the first trigger, and the
 * reported step changes only when it is called again.
 */
#include "game/events/SpinWheelAnalytics.h"

#include "game/events/SpinWheelService.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "game/store/ProductInventory.h"

namespace {

constexpr int32_t stepOfUsedUpTrack = 99;

// The texts stand in the order of the enumerators, so both must change together: DeepLink, at
// index 3, gives "deep_link". A value past the end gives an empty text.
QString TextOf(ESpinWheelDirectory from) {
    constexpr std::array texts{"lobby", "auto_open", "tutorial_popup", "deep_link", "store", "fortune_teller_lobby"};
    const auto place = static_cast<size_t>(from);
    return place < texts.size() ? texts.at(place) : "";
}

} // namespace

void SpinWheelAnalytics::Track(const char* kingdom, const QString& phylum, AnalyticsEvent event) const {
    const auto rest = _league.FinishTime() - FrameClock::Instance().Now();
    event.Counter = "spin_wheel";
    event.Kingdom = kingdom;
    event.Phylum = phylum;
    // Whole minutes, cut towards zero: 119 seconds left give 1. Without the check, a finish time
    // of 0 would be sent as a negative number.
    event.Value = _league.FinishTime() > 0ms ? std::chrono::duration_cast<std::chrono::minutes>(rest).count() : 0;
    // Only the reward event brings its own Genus, which must not be overwritten.
    if (event.Genus.isEmpty())
        event.Genus = Analytics::GetUserInfo();
    Analytics::Track(event);
}

SpinWheelStep SpinWheelAnalytics::Step() const {
    const auto& steps = _lastSpinWheelConfig.steps;
    const int32_t step = _lastSpinWheelConfig.step;
    // Steps count from 1: step 3 of 5 reads index 2, while 0 or 6 gives a default step instead of
    // an exception.
    return step >= 1 && step <= std::ssize(steps) ? steps.at(static_cast<size_t>(step - 1)) : SpinWheelStep();
}

// The number is passed in because a view of a used up track reports another one; the theme still
// comes from the config's step.
EventUnit SpinWheelAnalytics::StepUnit(int32_t number) const {
    return EventUnit().Add(_lastSpinWheelConfig.segment).Add(number).Add(NameOf(Step().Theme()).toLower());
}

// The user's wheel id is asked from the service at the time of the report, the other two come from
// the stored config.
EventUnit SpinWheelAnalytics::WheelUnit() const {
    return EventUnit().Add(_lastSpinWheelConfig.id).Add(_wheel.UserWheelId()).Add(_lastSpinWheelConfig.funnel);
}

EventUnit SpinWheelAnalytics::PriceUnit() const {
    const SpinWheelStep step = Step();
    switch (step.PriceType()) {
    case SpinWheelStepPriceType::Free:
        return EventUnit().Add("free");
    case SpinWheelStepPriceType::Ticket:
        return EventUnit().Add("ticket").Add(QString::number(static_cast<double>(step.Amount())));
    case SpinWheelStepPriceType::IAP:
        // Leaves the switch for the product lookup below, as the price of a purchase is known only
        // to the inventory.
        break;
    }
    const auto product = _products.GetSpinWheelStepProductItem(step.productId);
    // The event is still sent, only without a price.
    if (!product)
        return {};
    return EventUnit().Add(product->PriceAmountForTracking(_user.Currency)).Add(product->UserCurrency(_user.Currency));
}

EventUnit SpinWheelAnalytics::ResetPriceUnit() const {
    return EventUnit().Add(_lastSpinWheelConfig.reset_info.amount).Add(_lastSpinWheelConfig.reset_info.type);
}

void SpinWheelAnalytics::TriggerSeeEvent(ESpinWheelDirectory from) const {
    Track("see", TextOf(from),
          {.Attribute = QString::number(_lastSpinWheelConfig.id),
           .Class = QString::number(_lastSpinWheelConfig.segment)});
}

void SpinWheelAnalytics::TriggerOpenEvent(ESpinWheelDirectory from) const {
    Track("open", TextOf(from),
          {.Attribute = QString::number(_lastSpinWheelConfig.id),
           .Class = QString::number(_lastSpinWheelConfig.segment)});
}

void SpinWheelAnalytics::TriggerViewEvent(ESpinWheelDirectory from) const {
    // On a used up track the next thing to pay for is the reset, so its price replaces that of the
    // step.
    const bool isUsedUp = _league.IsUsedUp();
    Track("view", TextOf(from),
          {.Attribute = WheelUnit(),
           .Class = StepUnit(isUsedUp ? stepOfUsedUpTrack : _lastSpinWheelConfig.step),
           .Family = isUsedUp ? ResetPriceUnit() : PriceUnit()});
}

void SpinWheelAnalytics::TriggerSpinClickedEvent(ESpinWheelDirectory from) const {
    Track("spin_click", TextOf(from),
          {.Attribute = WheelUnit(), .Class = StepUnit(_lastSpinWheelConfig.step), .Family = PriceUnit()});
}

void SpinWheelAnalytics::TriggerSpinEvent(ESpinWheelDirectory from) const {
    Track("spin", TextOf(from),
          {.Attribute = WheelUnit(), .Class = StepUnit(_lastSpinWheelConfig.step), .Family = PriceUnit()});
}

void SpinWheelAnalytics::TriggerRewardEvent(int64_t rewardAmount, ESpinWheelDirectory from) const {
    Track("reward", TextOf(from),
          {.Attribute = WheelUnit(),
           .Class = StepUnit(_lastSpinWheelConfig.step),
           .Family = PriceUnit(),
           .Genus = EventUnit().Add(rewardAmount).Add("chip")});
}

void SpinWheelAnalytics::TriggerResetEvent(ESpinWheelDirectory from) const {
    Track("reset_wheel", TextOf(from),
          {.Attribute = WheelUnit(), .Class = StepUnit(_lastSpinWheelConfig.step), .Family = ResetPriceUnit()});
}

void SpinWheelAnalytics::TriggerTutorialPopupEvent(const char* action) const {
    // The action takes the Class field, so the step moves to Family and no price is sent.
    Track("popup", "continue",
          {.Attribute = WheelUnit(), .Class = action, .Family = StepUnit(_lastSpinWheelConfig.step)});
}
