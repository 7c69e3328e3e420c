#include "game/foundation/web/BonusRecords.h"
#include "game/foundation/web/EventRecords.h"
#include "game/foundation/web/StoreRecords.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"
#include "sdk/core/threading/TimeUtil.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

template <class T> T Read(const char* json) {
    const JsonValue value = Json::Deserialize(json);
    return JsonRecord::Read<T>(*value.As<JsonObject>());
}

} // namespace

TEST(StoreRecords, APackageIsFoundByItsKeyOnceItHasProducts) {
    const auto answer = Read<FetchProductsResponse>(R"({
        "MONEY": {"products": [{"id": "t1"}]},
        "SUNDAY_OFFER": {"name": "SUNDAY", "products": [{"id": "s1"}, {"id": "s2"}]},
        "SENI_SECTIK": {"products": [{"id": "y1"}]},
        "DEFAULT": null, "CHIP_OFFER": {"products": []}})");
    ASSERT_TRUE(answer.Find("MONEY"));
    EXPECT_TRUE(answer.Find("SUNDAY"));
    EXPECT_FALSE(answer.Find("CHIP_OFFER"));
    QStringList ids;
    for (const ProductItem& product : answer.AllProducts())
        ids += product.id;
    EXPECT_EQ(ids, QStringList({"t1", "s1", "s2", "y1"}));
}

TEST(StoreRecords, AmountsAreReadFromTexts) {
    struct Row {
        const char* interval;
        int64_t vip;
        int64_t amount;
        bool isShown;
        bool hasAdvantage;
    };
    for (const Row& row :
         {Row{"500", 0, 500, true, false}, Row{"500", 600, 600, true, true}, Row{"500", 400, 400, true, false},
          Row{"1.000", 0, 1'000, false, false}, Row{" +7 ", 0, 7, true, false}, Row{"", 0, 0, false, false}}) {
        ProductItem item;
        item.interval = row.interval;
        item.vip_interval = row.vip;
        EXPECT_EQ(item.AmountAsLong(), row.amount) << row.interval;
        EXPECT_EQ(item.Amount().has_value(), row.isShown) << row.interval;
        EXPECT_EQ(item.HasVipAdvantage(), row.hasAdvantage) << row.interval;
    }
    ProductItem free;
    free.old_interval = "0";
    EXPECT_FALSE(free.AmountBeforeCampaign());
}

TEST(StoreRecords, TheStoresPriceCountsAndElseThePlayersCurrency) {
    struct Row {
        ProductPrice prices;
        std::optional<StorePrice> store;
        const char* player;
        const char* currency;
        double price;
    };
    const ProductPrice all{"1.5", "40", "1.25"};
    for (const Row& row :
         {Row{all, {}, "EUR", "EUR", 1.25}, Row{{"1.5", "", ""}, {}, "EUR", "USD", 1.5},
          Row{all, {}, "USD", "USD", 1.5}, Row{all, {}, "", "TRY", 40}, Row{{"1.5", "", "1.25"}, {}, "JPY", "USD", 1.5},
          Row{all, StorePrice{4.49, "GBP"}, "EUR", "GBP", 4.49}, Row{all, StorePrice{0, "GBP"}, "EUR", "EUR", 1.25}}) {
        ProductItem item;
        item.prices = row.prices;
        item.Store = row.store;
        EXPECT_EQ(item.UserCurrency(row.player), row.currency);
        EXPECT_DOUBLE_EQ(item.RawPrice(row.player), row.price);
    }
    ProductItem reduced;
    reduced.prices.USD = "7.5";
    reduced.discount = 25;
    EXPECT_DOUBLE_EQ(reduced.PriceBeforeDiscount("USD"), 10);
    for (const auto& [price, told] : {std::pair("5.0", "5"), {"4.999", "5"}, {"4.25", "4.25"}, {"10", "10"}}) {
        reduced.prices.USD = price;
        EXPECT_EQ(reduced.PriceAmountForTracking("USD"), told);
    }
}

TEST(StoreRecords, OnlyOneStatusIsASuccess) {
    const auto statusOf = [](const char* json) { return Read<MobilePurchaseVerificationResponse>(json).Status(); };
    EXPECT_EQ(statusOf(R"({"status": "1"})"), PurchaseVerificationStatus::Successful);
    EXPECT_EQ(statusOf(R"({"status": "-1"})"), PurchaseVerificationStatus::Unknown);
    EXPECT_EQ(statusOf("{}"), PurchaseVerificationStatus::Failed);
    EXPECT_TRUE(Read<MobilePurchaseVerificationResponse>(R"({"status": "0", "message": "ALREADY_USED_TRANSACTION_ID"})")
                    .IsAlreadyConsumed());
}

TEST(BonusRecords, AnAdvertisementIsShownToWhomItsRulesAdmit) {
    struct Row {
        const char* field;
        const char* relation;
        bool passes;
    };
    for (const Row& row : {Row{"level", ">=", true}, Row{"level", ">", false}, Row{"level", "==", true},
                           Row{"chip", ">", true}, Row{"ticket", "<", true}, Row{"ticket", "=", false},
                           Row{"level", "!=", false}, Row{"vip", ">=", false}, Row{"Level", ">=", false}})
        EXPECT_EQ((AdDisplayRule{row.field, row.relation, 10}).CanPassRule(500, 3, 10), row.passes)
            << row.field << row.relation;

    const int64_t now = TimeUtil::CurrentTimestamp();
    AdStatus status{.name = "interstitial", .until_seconds = 0, .next_reward_timestamp = now + 100};
    EXPECT_TRUE(status.CanShowAd(0, 0, 1));
    status.until_seconds = 30;
    EXPECT_FALSE(status.CanShowAd(0, 0, 1));
    status.next_reward_timestamp = now - 100;
    EXPECT_TRUE(status.CanShowAd(0, 0, 1));
}

TEST(EventRecords, AStepOfTheWheelTellsWhatItCosts) {
    const auto step = Read<SpinWheelStep>(R"({"type": "FREE", "amount": 300, "multiplier": 3, "theme": "water"})");
    EXPECT_EQ(step.Amount(), 100);
    EXPECT_TRUE(step.HasMultiplier());
    EXPECT_EQ(step.Theme(), SpinWheelTheme::Earth);
    const auto paid = Read<SpinWheelStep>(R"({"type": "TICKET", "amount": 300, "multiplier": 3, "theme": "WATER"})");
    EXPECT_EQ(paid.Amount(), 100);
    EXPECT_FALSE(paid.HasMultiplier());
    EXPECT_EQ(paid.Theme(), SpinWheelTheme::Water);
}
