#include "game/events/SpinWheelModels.h"

size_t SpinWheelModel::SliceOf(int64_t reward) const {
    const auto slice =
        std::ranges::min_element(Rewards, {}, [reward](int64_t each) { return std::abs(each - reward); });
    return static_cast<size_t>(slice - Rewards.begin());
}
