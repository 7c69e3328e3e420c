#pragma once

#include "engine/content/Texts.h"
#include "engine/navigation/Navigation.h"
#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "engine/popups/Transition.h"
#include "support/Frames.h"
#include "window/Finger.h"
#include "window/Items.h"

#include <gtest/gtest.h>

void qml_register_types_Okey_Engine();

// A stage with the standard panels, and a finger.
class ScreenTest : public testing::Test {
protected:
    ScreenTest() {
        qml_register_types_Okey_Engine();
        engine.addImportPath("qrc:/qt/qml");
        window.resize(1280, 720);
    }
    ~ScreenTest() override {
        navigation.CloseAll();
        clock.Advance(0ms);
    }

    template <class View> View* FindView() { return Find<View>(window.contentItem()); }

    FrameClock clock;
    QQmlEngine engine;
    QQuickWindow window;
    Stage stage{window};
    ThemeManager theme;
    Panels panels{
        engine,
        stage,
        theme,
        {MessagePopup::Row(), LoadingController::Row(), InfoBar::Row(), Transition::FadeRow(), Transition::TileRow()}};
    Navigation navigation{panels};
    LoadingController loading{panels, stage};
    InfoBar infoBar{panels};
    Finger finger{window};
};
