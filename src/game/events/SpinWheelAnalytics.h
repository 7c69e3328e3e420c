#pragma once

#include "game/events/SpinWheelModels.h"
#include "game/player/analytics/AnalyticsEvent.h"

class CurrentUser;
class ProductInventory;
class SpinWheelService;

// Reports what players see and do at a wheel. A spin is told with the step that was spun, also when the next one is
// there already. Reports of both wheels name the time that is left and the state of the track as the league's wheel has
// them.
class SpinWheelAnalytics {
public:
    SpinWheelAnalytics(const SpinWheelService& wheel, const SpinWheelService& league, const ProductInventory& products,
                       const CurrentUser& user)
        : _wheel(wheel),
          _league(league),
          _products(products),
          _user(user) {}

    void SetData(const SpinWheelData& config) { _lastSpinWheelConfig = config; }

    void TriggerSeeEvent(ESpinWheelDirectory from) const;
    void TriggerOpenEvent(ESpinWheelDirectory from) const;
    void TriggerViewEvent(ESpinWheelDirectory from) const;
    void TriggerSpinClickedEvent(ESpinWheelDirectory from) const;
    void TriggerSpinEvent(ESpinWheelDirectory from) const;
    void TriggerRewardEvent(int64_t rewardAmount, ESpinWheelDirectory from) const;
    void TriggerResetEvent(ESpinWheelDirectory from) const;
    void TriggerTutorialPopupEvent(const char* action) const; // seen, close or click

private:
    void Track(const char* kingdom, const QString& phylum, AnalyticsEvent event) const;
    SpinWheelStep Step() const;
    EventUnit StepUnit(int32_t number) const;
    EventUnit WheelUnit() const;
    EventUnit PriceUnit() const;
    EventUnit ResetPriceUnit() const;

    const SpinWheelService& _wheel;
    const SpinWheelService& _league;
    const ProductInventory& _products;
    const CurrentUser& _user;
    SpinWheelData _lastSpinWheelConfig;
};
