#include "sdk/ads/BannerUtils.h"

#include <cmath>

namespace {

constexpr double largestPhone = 7; // inches from corner to corner

} // namespace

bool AdsScreen::IsTablet() const {
    return std::hypot(Size.width(), Size.height()) / (Dpi > 0 ? Dpi : 96) > largestPhone;
}

AdSize BannerUtils::GetDefaultAdSize(const AdsScreen& screen) { return screen.IsTablet() ? Leaderboard : Standard; }

QPoint BannerUtils::GetAdPosition(QSize banner, BannerPosition position, const AdsScreen& screen,
                                  bool usesSafeAreaOnly) {
    const QRect area = usesSafeAreaOnly ? screen.SafeArea : QRect({}, screen.Size);
    const int x = screen.Size.width() / 2 - std::min(banner.width(), screen.Size.width()) / 2;
    if (position == BannerPosition::Top)
        return {x, area.y()};
    if (position == BannerPosition::Middle)
        return {x, screen.Size.height() / 2 - banner.height() / 2};
    return {x, area.y() + area.height() - banner.height()};
}
