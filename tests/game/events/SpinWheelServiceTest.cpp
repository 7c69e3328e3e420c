#include "game/events/SpinWheelManager.h"
#include "game/player/analytics/Analytics.h"
#include "game/store/Shopper.h"
#include "sdk/analytics/AnalyticsService.h"
#include "support/Frames.h"
#include "support/RawServer.h"
#include "support/TestClient.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <numeric>

namespace {

constexpr auto track = R"({"data": {"id": 7, "step": 1, "is_open": true, "funnel": 1, "segment": 2,
    "until_end_in_seconds": 300, "reset_info": {"type": "ticket", "amount": 10},
    "steps": [{"type": "FREE", "amount": 0, "theme": "AIR", "multiplier": 3},
              {"type": "TICKET", "amount": 10, "theme": "FIRE", "multiplier": 2}],
    "next_funnel_steps": [{"type": "TICKET", "amount": 4, "theme": "WATER", "multiplier": 1}],
    "next_funnel_rewards": [10, 20, 30, 40, 50, 60, 70, 80],
    "rewards": [300, 600, 900, 1200, 1500, 1800, 2100, 2400]}})";

// A web service that says just what it is told to.
class SpinWheelServiceTest : public testing::Test {
protected:
    SpinWheelServiceTest() {
        settings.WebUrls[Environment::Production] = server.Url("");
        Say("event/spin_wheel", track);
    }

    void Say(const QString& call, const QByteArray& json) { answers[call] = json; }
    template <class T> auto Await(const Task<T>& task) {
        while (!task.HasEnded())
            Frame();
        return ResultOf(task);
    }
    QByteArray AnswerTo(const QByteArray& request) {
        asked += request.split(' ').at(1);
        const QString call = QString(request.split(' ').at(1).mid(1).split('?').front());
        return answers[call].isEmpty() ? HttpAnswer(500) : HttpAnswer(200, answers[call]);
    }

    FrameClock clock;
    std::map<QString, QByteArray> answers;
    QByteArrayList asked;
    RawServer server{[this](const QByteArray& request) { return AnswerTo(request); }};
    Standin standin{{}};
    ServerSettings settings = standin.servers;
    TestClientGround ground{settings, ""};
    Client client{{"", settings, ground.webClient, ground.device, ground.experiments, ground.platform,
                   ground.preferences, ground.telemetry, ground.plugins, standin.store.Objects(ground.plugins)}};
    AnalyticsService engine{{}, ground.telemetry, ground.preferences, ground.device};
    Analytics analytics{engine, ground.telemetry, client.user, ground.device};
    SpinWheelService& wheel = client.wheel.league;
};

} // namespace

TEST_F(SpinWheelServiceTest, TheSlicesShowWhatTheStepMultiplies) {
    EXPECT_FALSE(wheel.IsActive());
    EXPECT_TRUE(wheel.HasEventFinished()) << "an unknown event counts as finished";
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    Say("event/spin_wheel", "");
    EXPECT_FALSE(Await(wheel.FetchSpinWheelData())) << "and all is as it was";
    for (int i = 0; i < 3; ++i) {
        const SpinWheelModel model = wheel.GetModel();
        EXPECT_EQ(model.Rewards.front(), 100) << "the first prize never moves, and is divided once";
        EXPECT_EQ(std::accumulate(model.Rewards.begin(), model.Rewards.end(), 0), 3'600);
        EXPECT_EQ(model.Rewards.at(model.SliceOf(600)), 600);
        EXPECT_EQ(model.Rewards.at(model.SliceOf(9'999)), 800) << "a prize that no slice has";
    }
    EXPECT_TRUE(wheel.HasEventStarted());
    EXPECT_FALSE(wheel.HasResetExpired());
    int ended = 0;
    wheel.OnEventResetExpired.Subscribe(wheel.lifetime, [&] { ended += wheel.HasResetExpired() ? 1 : 100; });
    wheel.OnEventFinished.Subscribe(wheel.lifetime, [&] { ended += wheel.IsActive() ? 100 : 10; });
    for (int i = 0; i < 301; ++i)
        Frame(1s);
    EXPECT_EQ(ended, 11);
    client.loggedOut.Raise();
    EXPECT_EQ(wheel.GetData().id, 0);
    TakeLog();
}

TEST_F(SpinWheelServiceTest, WhatTheServerSaysIsNotTakenForGranted) {
    Say("event/spin_wheel", R"({"data": {"id": 7, "step": 9, "is_open": true, "until_end_in_seconds": 99,
        "steps": [{"type": "FREE"}, {"type": "TICKET", "amount": 10, "multiplier": 2}], "rewards": [5, 6, 7]}})");
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    EXPECT_EQ(wheel.GetCurrentStep().Amount(), 5) << "the last step";
    EXPECT_EQ(wheel.GetModel().Rewards.size(), 8);
    Say("event/spin_wheel", R"({"data": {"id": 7, "is_open": true, "is_depleted": true}})");
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    EXPECT_EQ(wheel.GetModel().StepModels.size(), 1);
    EXPECT_EQ(wheel.GetModel().Rewards.size(), 8);
    const QString steps = QString(R"({"type": "FREE"},)").repeated(100).chopped(1);
    for (const char* isUsedUp : {"false", "true"}) {
        Say("event/spin_wheel", QString(R"({"data": {"id": 7, "is_open": true, "is_depleted": %1, "steps": [%2],
            "next_funnel_steps": [%2]}})")
                                    .arg(isUsedUp, steps)
                                    .toUtf8());
        ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
        EXPECT_LE(wheel.GetModel().StepModels.size(), 30U);
    }
    Say("event/spin_wheel/spin", R"({"data": {"id": 8}, "earned_reward": 5})");
    EXPECT_EQ(Await(wheel.SendSpinRequest()), std::nullopt) << "without slices it was no spin";
    EXPECT_EQ(wheel.GetData().id, 7);
    TakeLog();
}

// An open wheel, and the store that tells of a late payment.
TEST_F(SpinWheelServiceTest, TwoWhoSpinAtOnceSpinOneStep) {
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    Say("event/spin_wheel/spin", QByteArray(track).replace("{\"data\"", "{\"earned_reward\": 600, \"data\""));
    asked.clear();
    const auto first = wheel.SendSpinRequest();
    EXPECT_EQ(Await(wheel.SendSpinRequest()), 600);
    EXPECT_EQ(Await(first), 600);
    EXPECT_EQ(asked.size(), 1);
    EXPECT_EQ(Await(wheel.SendSpinRequest()), 600);
    EXPECT_EQ(asked.size(), 2);
}

TEST_F(SpinWheelServiceTest, APaidStepIsSpunThoughTheNextEventIsAnnounced) {
    const QByteArray paid = QByteArray(track).replace("\"FREE\"", "\"IAP\"");
    Say("event/spin_wheel", paid);
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    Say("event/spin_wheel", R"({"data": {"id": 8, "until_start_in_seconds": 9000, "until_end_in_seconds": 99000}})");
    EXPECT_EQ(Await(wheel.SendSpinRequest()), std::nullopt);
    EXPECT_EQ(wheel.GetData().id, 7) << "so it can be tried again";
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    EXPECT_EQ(wheel.GetData().id, 8);
    TakeLog();
}

// Else the player would have to pay again.
TEST_F(SpinWheelServiceTest, APaidTrackIsThereWhateverFails) {
    Say("event/spin_wheel", QByteArray(track)
                                .replace("\"step\": 1", "\"step\": 2")
                                .replace("\"next_funnel_steps\": [",
                                         R"("next_funnel_steps": [{"type": "TICKET", "amount": 3, "theme": "AIR"}, )"));
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    const int32_t number = wheel.UserWheelId();
    Say("event/spin_wheel", "");
    Say("event/spin_wheel/reset", R"({"status": false})");
    EXPECT_FALSE(Await(wheel.SendResetRequest()));
    EXPECT_EQ(wheel.UserWheelId(), number);
    Say("event/spin_wheel/reset", R"({"status": true})");
    EXPECT_TRUE(Await(wheel.SendResetRequest()));
    EXPECT_EQ(wheel.UserWheelId(), number + 1);
    EXPECT_EQ(wheel.GetCurrentStep().Theme(), SpinWheelTheme::Air) << "its first step";
    EXPECT_EQ(wheel.GetData().rewards.front(), 10);
    EXPECT_FALSE(wheel.IsUsedUp());
    EXPECT_TRUE(wheel.IsActive() && !wheel.HasEventFinished());
    TakeLog();
}

TEST_F(SpinWheelServiceTest, ReportsTellTheStepThatWasSpun) {
    ASSERT_TRUE(Await(wheel.FetchSpinWheelData()));
    QByteArray next(track);
    Say("event/spin_wheel/spin", next.replace("\"step\": 1", "\"step\": 2"));
    ASSERT_TRUE(Await(wheel.SendSpinRequest()));
    EXPECT_EQ(wheel.GetCurrentStepIndex(), 1);
    wheel.analytics.TriggerSpinEvent(ESpinWheelDirectory::DeepLink);
    wheel.OnCollected();
    wheel.analytics.TriggerViewEvent(ESpinWheelDirectory::Lobby);
    QStringList said;
    for (const TrackRecord& record : ground.telemetry.records) {
        const JsonObject members = record.Members();
        for (const char* key : {"kingdom", "phylum", "class", "family", "attribute"})
            said += members.GetString(key);
    }
    EXPECT_EQ(said.join('|'), "spin|deep_link|2:1:air|free|7:1:1|view|lobby|2:2:fire|ticket:5|7:1:1");
}

TEST(LateWheelAnswer, DoesNotTurnTheTrackBack) {
    FrameClock clock;
    Shopper shopper("");
    shopper.LogIn();
    SpinWheelService& wheel = shopper.client.wheel.league;
    ASSERT_TRUE(Shopper::PlayUntil([&] { return wheel.IsActive(); }));
    shopper.standin.games.refusals.Add("event/spin_wheel:late=3:once");
    const auto late = wheel.FetchSpinWheelData();
    const auto spin = wheel.SendSpinRequest();
    ASSERT_TRUE(Shopper::PlayUntil([&] { return spin.HasEnded(); }));
    EXPECT_EQ(wheel.GetCurrentStepIndex(), 1);
    ASSERT_TRUE(Shopper::PlayUntil([&] { return late.HasEnded(); }));
    EXPECT_EQ(wheel.GetCurrentStepIndex(), 1);
}

// The store tells of the payment at the next start of the game only.
TEST(LateWheelStep, IsSpunOnceAfterTheRestart) {
    FrameClock clock;
    const QTemporaryDir folder;
    std::unique_ptr<Shopper> shopper;
    const auto restart = [&](Shop shop) -> SpinWheelService& {
        shopper.reset();
        shopper = std::make_unique<Shopper>(folder.path(), shop, Shopper::Words{{{"event", "wheel"}, "bought"}});
        shopper->LogIn();
        return shopper->client.wheel.league;
    };
    SpinWheelService& before = restart(Shop::Late);
    const auto free = before.SendSpinRequest();
    ASSERT_TRUE(Shopper::PlayUntil([&] { return free.HasEnded(); }));
    EXPECT_EQ(shopper->Buy("spin_wheel_1"), BillingStatus::VerificationError);
    EXPECT_EQ(before.GetCurrentStepIndex(), 1);
    const int64_t chips = shopper->Me().Chips;

    const SpinWheelService& after = restart(Shop::Ask);
    ASSERT_TRUE(Shopper::PlayUntil([&] { return after.GetCurrentStepIndex() == 2; }));
    EXPECT_GT(shopper->Me().Chips, chips);
    Play(3s);
    EXPECT_EQ(after.GetCurrentStepIndex(), 2);
    EXPECT_FALSE(after.HasLastPurchaseNotConsumed());
    TakeLog();
}
