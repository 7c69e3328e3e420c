#include "engine/review/InAppRater.h"
#include "support/Frames.h"

#include <QDesktopServices>
#include <QObject>

#include <gtest/gtest.h>

namespace {

class RatingPage : public QObject {
    Q_OBJECT

public:
    RatingPage() { QDesktopServices::setUrlHandler("market", this, "Open"); }
    ~RatingPage() override { QDesktopServices::unsetUrlHandler("market"); }
    Q_INVOKABLE void Open(const QUrl& url) { opened += url.toString(); }

    QStringList opened;
};

struct Device {
    ReviewErrorCode outcome = ReviewErrorCode::NoError;
    Task<ReviewErrorCode> Answer() const { co_return outcome; }
    Lifetime lifetime;
};

} // namespace

TEST(InAppRater, OpensTheStoreWhereTheDeviceCannotAsk) {
    const RatingPage browser;
    InAppRater rater;
    rater.StartInAppReview();
    EXPECT_EQ(browser.opened, QStringList("market://details?id=okey"));
    EXPECT_TRUE(TakeLog().join("").endsWith("PlayStoreNotFound"));

    Device request;
    Device launch;
    rater.requestFlow = [&] { return request.Answer(); };
    rater.launchFlow = [&] { return launch.Answer(); };
    rater.StartInAppReview();
    EXPECT_EQ(browser.opened.size(), 1) << "the review was done inside the game";
    launch.outcome = ReviewErrorCode::ErrorLaunchingFlow;
    rater.StartInAppReview();
    EXPECT_EQ(browser.opened.size(), 2);
    EXPECT_TRUE(TakeLog().join("").endsWith("ErrorLaunchingFlow"));
}

#include "InAppRaterTest.moc"
