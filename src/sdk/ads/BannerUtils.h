#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Record.h"

#include <QRect>

NAMED_ENUM(BannerPosition, Bottom, Top, Middle)

// The size of a banner, in pixels of a screen with 160 to the inch.
struct AdSize {
    int32_t Width = 0;
    int32_t Height = 0;

    FIELDS(Width, Height)
};

// Where ads lie over the game, in pixels.
struct AdsScreen {
    QSize Size{1920, 1080};
    QRect SafeArea{0, 0, 1920, 1080}; // without what notches and round corners take away
    double Dpi = 96;

    bool IsTablet() const;
};

namespace BannerUtils {

constexpr AdSize Standard{320, 50};
constexpr AdSize Leaderboard{728, 90};
constexpr AdSize Medium{300, 250};

AdSize GetDefaultAdSize(const AdsScreen& screen);

// The corner of a banner that is so many pixels large.
QPoint GetAdPosition(QSize banner, BannerPosition position, const AdsScreen& screen, bool usesSafeAreaOnly);

} // namespace BannerUtils
