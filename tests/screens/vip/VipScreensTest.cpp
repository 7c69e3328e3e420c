#include "app/Journey.h"
#include "game/player/VipService.h"
#include "screens/hud/HudView.h"
#include "screens/vip/VipCenterView.h"
#include "screens/vip/VipFaqController.h"
#include "screens/vip/VipLevelUpController.h"

namespace {

struct VipJourney : Journey {
    VipJourney() : Journey({.Seed = 3}) {}

    template <class View> QVariant Shown(const char* property) { return Find<View>(Root())->property(property); }
};

} // namespace

TEST(VipGrades, HaveEqualSharesOfTheWay) {
    struct Case {
        const char* level;
        int64_t points;
        double progress;
    };
    for (const auto& [level, points, progress] : {Case{"diamond", 402, (0.01 + 4.50001) / 7},
                                                  {"platinum", 201, 2.50001 / 7},
                                                  {"blue_diamond", 700, 1},
                                                  {"unknown", 5, 0},
                                                  {"gold", 5'000, 2.50001 / 7}}) {
        VipModel model = VipGrades::Sample();
        model.User = VipUserModel{.point = points, .level = level};
        EXPECT_NEAR(VipCenterView::ProgressOf(model), progress, 1e-6) << level;
    }
    VipModel flat = VipGrades::Sample();
    flat.Levels->at(5).min_point = flat.Levels->at(4).min_point;
    EXPECT_NEAR(VipCenterView::ProgressOf(flat), 4.50001 / 7, 1e-6) << "two grades with the same start";
}

TEST(VipGrades, TellTheGradeByThePointsAlsoAtTheTop) {
    VipModel model = VipGrades::Sample();
    model.Levels->back().max_point = 0; // 0 means that the highest grade has no end
    model.User->point = 9'000;
    const auto rows = VipGrades::ByPoints(model);
    EXPECT_EQ(std::ranges::count_if(rows, &VipGradeRow::IsOwn), 1);
    EXPECT_TRUE(rows.back().IsOwn);
    EXPECT_TRUE(VipGrades::Of({}).empty() && VipGrades::ByPoints({}).empty());
    model.User->level = "gold";
    EXPECT_EQ(VipGrades::Of(model).back().StatusInFront, VipGrades::Of(model).back().Status)
        << "the highest grade shows only its start";
}

TEST_F(VipJourney, LeadsFromTheHudToTheGradesAndTheQuestions) {
    Tap({650, 60});
    WaitFor([this] { return Sees<VipCenterView>() && Shown<VipCenterView>("progress").toDouble() > 0; });
    Play(1500ms);
    EXPECT_NEAR(Shown<VipCenterView>("shownProgress").toDouble(), Shown<VipCenterView>("progress").toDouble(), 1e-6);
    EXPECT_FALSE(application.loading.IsActive());
    TapButton(Symbol("help"));
    WaitFor([this] { return Sees<VipFaqView>(); });
    application.navigation.OnBack();
    Play(100ms);
    EXPECT_FALSE(Sees<VipFaqView>());
    ASSERT_TRUE(Sees<VipCenterView>());
    application.navigation.OnBack();
    Play(100ms);
    EXPECT_FALSE(Sees<VipCenterView>());
}

TEST_F(VipJourney, ANewGradeWaitsForTheNextLoginIfTheConnectionIsLost) {
    application.client.vip.AddVipPoint(100'000'000);
    Play(100ms);
    application.standin.games.DropConnections();
    Play(3s);
    EXPECT_TRUE(Sees<MessageView>() && !Sees<VipLevelUpView>());
    TapMainAnswer();
    WaitFor([this] { return Sees<VipLevelUpView>(); });
    Play(1s);
    TapTwice(Localization::Localized("ui_popup_ok")); // below it lies "play now"
    Play(1s);
    EXPECT_TRUE(Sees<HudView>());
}

TEST_F(VipJourney, TheBadgeOfANewGradeFliesToTheHud) {
    bool isReady = false;
    TaskSource<void> ready;
    VipService& vip = application.client.vip;
    vip.OnLevelUpAnimationAboutToStart.Subscribe(application.lifetime, [&](std::vector<Task<void>>* waits) {
        waits->push_back(ready.GetTask());
        isReady = true;
    });
    vip.AddVipPoint(100'000'000);
    vip.SetDirty(); // as after a purchase, whose points the service counts later
    Campaigns::Instance().Add({.IsAlwaysShown = true, .Locations = {CampaignShowLocation::MainFirstEnter}, .Show = [] {
                                   return Campaigns::Instance().Present(Make<VipFaqController>(VipGrades::Sample()));
                               }});
    OfferCampaigns(CampaignShowLocation::MainFirstEnter);
    EXPECT_FALSE(Campaigns::Instance().IsOpen()) << "campaigns wait for the screen of the new grade";
    WaitFor([this] { return Sees<VipLevelUpView>() && Shown<VipLevelUpView>("number").toInt() > 1; });
    EXPECT_FALSE(Shown<HudView>("isVipBadgeShown").toBool());
    Play(1s);
    Tap("ui_popup_ok");
    Play(2s);
    EXPECT_TRUE(isReady && Sees<VipLevelUpView>()) << "the badge waits until the HUD is ready";
    ready.Set();
    Play(500ms);
    EXPECT_GT(Shown<VipLevelUpView>("flight").toDouble(), 0.5);
    Play(1s);
    EXPECT_FALSE(Sees<VipLevelUpView>());
    EXPECT_TRUE(Shown<HudView>("isVipBadgeShown").toBool());
    EXPECT_TRUE(Campaigns::Instance().IsOpen()) << "now the campaign comes";
}
