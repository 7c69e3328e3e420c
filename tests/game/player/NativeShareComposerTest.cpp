#include "game/player/NativeShareComposer.h"
#include "standin/web/TestFacebook.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

struct Network : TestFacebook {
    Task<std::optional<Error>> GetReadPermission(QString permission) override {
        ++questions;
        if (isGranted)
            co_return co_await TestFacebook::GetReadPermission(permission);
        co_return Error{ErrorType::FacebookLoginCancelled};
    }
    Task<std::optional<Error>> SendAppRequest(QString message, std::vector<int64_t> recipients, QString) override {
        invitations += message;
        co_return recipients.empty() ? std::nullopt : std::optional(Error());
    }

    bool isGranted = false;
    int questions = 0;
    QStringList invitations;
};

} // namespace

TEST(NativeShareComposer, InvitesOnlyWithThePermissionAndAsksForItOnce) {
    const FrameClock clock;
    const Prefs prefs("");
    FacebookManager facebook(prefs);
    NativeShareComposer share(facebook, [](const QString&, const QString&) {});
    EXPECT_FALSE(ResultOf(share.FacebookInvite())) << "there is no social network on this device";

    auto service = std::make_unique<Network>();
    Network& network = *service;
    facebook.SetFacebookService(std::move(service));
    ResultOf(network.Login());
    int renewals = 0;
    facebook.OnPermissionChanged.Subscribe(facebook.lifetime, [&] { ++renewals; });
    EXPECT_FALSE(ResultOf(share.FacebookInvite()));
    EXPECT_EQ(network.invitations.size(), 0);
    EXPECT_EQ(TakeLog().size(), 2);

    network.isGranted = true;
    EXPECT_TRUE(ResultOf(share.FacebookInvite()));
    EXPECT_TRUE(ResultOf(share.FacebookInvite()));
    EXPECT_EQ(network.questions, 2);
    EXPECT_EQ(renewals, 1);
    EXPECT_EQ(network.invitations, (QStringList{"app_request_title", "app_request_title"}));
}
