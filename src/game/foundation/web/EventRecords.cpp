#include "game/foundation/web/EventRecords.h"

SpinWheelStepPriceType SpinWheelStep::PriceType() const {
    return type == "TICKET" ? SpinWheelStepPriceType::Ticket
           : type == "IAP"  ? SpinWheelStepPriceType::IAP
                            : SpinWheelStepPriceType::Free;
}

SpinWheelTheme SpinWheelStep::Theme() const {
    constexpr std::array names{"EARTH", "WATER", "AIR", "FIRE", "FORTUNE_TELLER"};
    const auto found = std::ranges::find(names, theme);
    return found == names.end() ? SpinWheelTheme::Earth : static_cast<SpinWheelTheme>(found - names.begin());
}
