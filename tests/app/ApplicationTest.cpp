#include "app/Application.h"
#include "support/Frames.h"
#include "window/Finger.h"

#include <gtest/gtest.h>

TEST(Application, OpensAndCloses) {
    Application application({});
    const Finger finger(application.window);
    Play(100ms);
    EXPECT_TRUE(application.window.isExposed());
}
