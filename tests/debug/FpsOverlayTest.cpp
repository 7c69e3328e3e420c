#include "debug/FpsOverlay.h"
#include "app/Application.h"
#include "engine/kit/ButtonView.h"
#include "support/Frames.h"
#include "window/Finger.h"
#include "window/Items.h"

#include <gtest/gtest.h>

TEST(FpsOverlay, ShowsTheFrameRateAndHoldsTheGameAtItsBest) {
    Application application({});
    Finger finger(application.window);
    const FpsOverlay frameRate(application.panels, application.performance);
    for (auto time = 0ms; time < 21s; time += 20ms)
        application.clock.Advance(20ms);
    auto* overlay = Find<FpsOverlayView>(application.window.contentItem());
    ASSERT_TRUE(overlay);
    EXPECT_EQ(overlay->property("frameRate"), 50);
    EXPECT_TRUE(overlay->property("isCalibrationOn").toBool());
    EXPECT_EQ(application.performance.CurrentTierName(), "High");

    const auto* button = Find<ButtonView>(overlay);
    finger.Tap(*button);
    EXPECT_FALSE(overlay->property("isCalibrationOn").toBool());
    EXPECT_EQ(application.performance.CurrentTierName(), "Highest");
    finger.Tap(*button);
    EXPECT_TRUE(application.performance.IsCalibrationOn());
}
