#include "sdk/payments/PurchaseScreening.h"
#include "sdk/core/json/Json.h"
#include "support/AnsweringClient.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

struct ScreeningService : InAppPurchaseServiceBase {
    ~ScreeningService() override { lifetime.End(); }
    Task<Answer> ScreenUser(QString) override {
        if (second == "gone")
            throw Cancelled();
        co_return second == "refused" ? Answer::Failure("refused") : Answer::Success(Json::Object(second));
    }
    Task<CreateTransactionResult> CreateTransaction(TransactionData, std::optional<PassthroughData>) override {
        co_return CreateTransactionResult::Success({});
    }

    QByteArray second; // what it says when it is asked again
};

class PurchaseScreeningTest : public testing::Test {
protected:
    ~PurchaseScreeningTest() override {
        TimeUtil::Override({});
        TakeLog();
    }

    PurchaseErrorType Screen(const QByteArray& answer) {
        using Answer = PurchaseScreening::Answer;
        const auto said = answer.isEmpty() ? Answer::Failure("gone") : Answer::Success(Json::Object(answer));
        return ResultOf(screening.Screen(said)).Error;
    }

    FrameClock clock;
    const QTemporaryDir folder;
    const InAppPurchaseSettings settings{.Folder = folder.path(), .ScreenResultCacheTime = 1h};
    ScreeningService service;
    AnsweringClient client;
    TrackRecorder telemetry;
    const PurchaseReports reports{telemetry};
    PurchaseScreening screening{settings, service, client, reports};
};

TEST_F(PurchaseScreeningTest, TheServiceSaysWhoMayBuy) {
    using enum PurchaseErrorType;
    const struct {
        const char* answer;
        const char* second;
        PurchaseErrorType error;
    } cases[] = {
        {R"({"screen_result":{"success":true}})", "", None},
        {R"({"screen_result":{"success":true},"location_result":{"success":false}})", "", None},
        {R"({"other":1})", "{}", RiskScreenFailed},
        {R"({"screen_result":{}})", "{}", None}, // asked again, it has nothing against the player
        {R"({"screen_result":{"success":false}})", R"({"errorMessage":"no"})", RiskScreenFailed},
        {R"({"screen_result":{"success":false}})", "refused", RiskScreenFailed},
        {R"({"screen_result":{"success":false}})", "gone", RiskScreenFailed},
        {R"({"screen_result":{"success":true},"auth_result":{"success":true}})", "", None},
        {R"({"screen_result":{"success":true},"auth_result":{}})", "", PrePurchaseAuthFailed},
        {R"({"screen_result":{"success":true},"auth_result":{},"vendors":[{"name":"STRIPE"}]})", "", None},
    };
    for (const auto& [answer, second, error] : cases) {
        service.second = second;
        EXPECT_EQ(NameOf(Screen(answer)), NameOf(error)) << answer << second;
    }
}

TEST_F(PurchaseScreeningTest, WithoutAnAnswerTheLastOneCountsForAWhile) {
    EXPECT_EQ(Screen(""), PurchaseErrorType::RiskScreenFailed) << "nothing is known of the player";
    const QDateTime now = QDateTime::fromSecsSinceEpoch(1'700'000'000, Qt::UTC);
    TimeUtil::Override(now);
    Screen(R"({"screen_result":{"success":true}})");
    TimeUtil::Override(now.addSecs(3599));
    EXPECT_EQ(Screen(""), PurchaseErrorType::None);
    client.session->SetPlayerId(Pid(8));
    EXPECT_EQ(Screen(""), PurchaseErrorType::RiskScreenFailed) << "that was another player";
    client.session = std::make_shared<ServiceSession>(Xid(77), Snid::Anonymous, Snuid("9"));
    TimeUtil::Override(now.addSecs(3600));
    EXPECT_EQ(Screen(""), PurchaseErrorType::RiskScreenFailed);
    EXPECT_EQ(screening.ComputeUserHash(), "u-d321d6f7ccf98b51540ec9d933f20898af3bd71e");
}

} // namespace
