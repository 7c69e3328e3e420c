#include "screens/fortune/FortuneScenes.h"
#include "sdk/core/FrameClock.h"

#include <gtest/gtest.h>

// If several texts fit, the first one counts.
TEST(FortuneScenesTest, SheSaysWhatMattersMost) {
    FrameClock clock;
    using enum FortuneTellerUserState;
    struct Case {
        FortuneTellerUserState state;
        int32_t step;
        bool isRetreating;
        bool isRetryPaid;
        const char* words;
    };
    for (const Case& each : {Case{OnRegularStep, 1, false, false, "first_step"},
                             {OnRegularStep, 1, false, true, "retry_paid"},
                             {OnGameCompleted, 26, true, true, "big_reward"},
                             {OnRetry, 5, false, false, "with_currency"},
                             {OnRetry, 5, true, false, "close_button_pressed"},
                             {OnStep5OrMultipliers, 5, true, false, "5_or_multiplier"},
                             {OnCooldownPeriodNotPurchased, 1, true, true, "cooldown_ready"},
                             {OnCollectReady, 26, false, false, ""}}) {
        FortuneTellerDetailsModel details;
        details.UserState = each.state;
        details.CurrentStep = each.step;
        details.RetryFee = EntryFeeModel{FortuneTellerPaymentCurrency::Ticket, 1};
        const FortuneStay stay{.IsRetreating = each.isRetreating, .IsRetryPaid = each.isRetryPaid};
        const QString words = FortuneScenes(details, stay, "Ayşe").Describe().Words;
        EXPECT_TRUE(words.contains(each.words)) << words.toStdString();
        EXPECT_EQ(words.isEmpty(), *each.words == '\0');
    }
}
