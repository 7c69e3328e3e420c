#include "app/Application.h"
#include "game/player/NativeShareComposer.h"
#include "screens/login/LoginView.h"
#include "support/Frames.h"
#include "window/Finger.h"
#include "window/Items.h"

#include <QClipboard>
#include <QGuiApplication>

#include <gtest/gtest.h>

TEST(Application, OpensAndCloses) {
    Application application({});
    const Finger finger(application.window);
    Play(100ms);
    EXPECT_TRUE(application.window.isExposed());
}

TEST(Application, ItsServicesHearOfThePauses) {
    Application application({});
    application.OnPaused(true);
    application.OnPaused(false);
    Play(100ms);
    const auto analytics = std::static_pointer_cast<AnalyticsRecorder>(application.sdk->Get<AnalyticsServiceBase>());
    for (const char* news : {"OnAppStarted", "OnAppPaused", "OnAppResumed"})
        EXPECT_EQ(analytics->counts[news], 1) << news;
}

TEST(Application, AsksForAPressSoonOnTheWorstConnection) {
    Application application({});
    const Finger finger(application.window);
    application.standin.web.server.isSilent = true;
    application.client.prefs.SetBool("basicTutorialShown", true);
    application.Start();
    Play(1s);
    EXPECT_TRUE(application.loading.IsActive());
    Play(6s);
    EXPECT_FALSE(application.loading.IsActive());
    const auto* login = Find<LoginView>(application.window.contentItem());
    EXPECT_TRUE(login && login->property("hasButtons").toBool());
    EXPECT_EQ(TakeLog().size(), 1) << "nobody has named the season";
}

TEST(Application, AnInvitationLiesReadyToBePasted) {
    Application application({});
    application.client.share.Share("Come and play!", "https://example.com/table?id=7");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Come and play! https://example.com/table?id=7");
    Play(50ms);
    EXPECT_TRUE(application.infoBar.IsShown());
}
