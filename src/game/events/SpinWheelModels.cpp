/*
 * Finds the slice of a wheel that matches a reward.
 */
#include "game/events/SpinWheelModels.h"
#include "sdk/core/Saturated.h"

size_t SpinWheelModel::SliceOf(int64_t reward) const {
    // With 100 and 500, a reward of 450 gives 1; empty Rewards give 0.
    const auto slice = std::ranges::min_element(
        Rewards, {}, [reward](int64_t each) { return Saturated::Magnitude(Saturated::Difference(each, reward)); });
    return static_cast<size_t>(slice - Rewards.begin());
}
