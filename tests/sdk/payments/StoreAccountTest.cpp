#include "sdk/payments/StoreAccount.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/payments/ScriptedService.h"
#include "sdk/payments/ScriptedStore.h"
#include "support/AnsweringClient.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

namespace {

// A player's account at the store that the settings name.
struct Shelf {
    explicit Shelf(Store kind, bool isThere = true)
        : settings{.Store = kind, .CorvaneAppId = "7", .WebStoreHost = "store"} {
        store->isThere = isThere;
        client.session->SetPlayerId(Pid(5));
        purchaser.Initialize();
    }
    ~Shelf() {
        account.lifetime.End();
        purchaser.lifetime.End();
    }

    ScriptedService service;
    AnsweringClient client;
    Preferences preferences{""};
    TrackRecorder telemetry;
    const PurchaseReports reports{telemetry};
    const InAppPurchaseSettings settings;
    ScriptedStore* store = new ScriptedStore;
    InAppPurchaser purchaser{
        settings, std::unique_ptr<StoreBase>(store), service, client, preferences, reports, [this] {
            return service.Sell({{.ProductCode = "gold", .ProductId = "gold"}});
        }};
    StoreAccount account{settings, purchaser, service, client, reports};
};

class StoreAccountTest : public testing::Test {
protected:
    ~StoreAccountTest() override { TakeLog(); }

    FrameClock clock;
    Shelf shelf{Store::GooglePlay};
    StoreAccount& account = shelf.account;
    ScriptedService& service = shelf.service;
};

TEST_F(StoreAccountTest, TellsWhatWasBought) {
    EXPECT_EQ(ResultOf(account.FetchTransactionHistory()).Error(), "refused");
    service.answers["history"] = "{}";
    EXPECT_EQ(ResultOf(account.FetchTransactionHistory()).Error(), "History list could not be found in response");
    service.answers["history"] = R"({"transaction_history":[7,
        {"transaction_identifier":"old","occurred_at":"2020-01-01T00:00:00+03:00","os":"android","product_id":"gold"},
        {"transaction_identifier":"odd","occurred_at":"yesterday"},
        {"transaction_identifier":"new","occurred_at":"2021-01-01T00:00:00Z"}]})";
    const auto history = ResultOf(account.FetchTransactionHistory(2, 3)).Value();
    EXPECT_EQ(service.asked.back(), "history 2 3");
    ASSERT_EQ(history.size(), 3);
    EXPECT_EQ(history[0].TransactionId, "odd") << "its time is not known: it is now";
    EXPECT_EQ(history[1].TransactionId, "new");
    EXPECT_EQ(history[2].TransactionDateTimeOffset.offsetFromUtc(), 3 * 60 * 60);

    service.answers["subscriptions"] = R"({"subscriptions":[{"product_id":"vip","appId":7,"expires_at":"never",
        "started_at":"2021-01-01T00:00:00Z"}]})";
    const auto subscriptions = ResultOf(account.GetUserSubscriptions(true)).Value();
    ASSERT_EQ(subscriptions.size(), 1);
    EXPECT_EQ(subscriptions[0].ProductId, "vip");
    EXPECT_TRUE(subscriptions[0].StartedAt.isValid());
    EXPECT_FALSE(subscriptions[0].ExpiresAt.isValid());
    EXPECT_EQ(ResultOf(account.GetUserSubscriptionsInformation(false)).Value().at("vip").GameSkuId, 7);
}

TEST_F(StoreAccountTest, ARestoreAlwaysEnds) {
    const auto first = account.RestorePurchases();
    const auto second = account.RestorePurchases();
    shelf.store->restored.Raise({.HasSucceeded = true});
    EXPECT_TRUE(ResultOf(first).Value().empty()) << "nothing was bought";
    EXPECT_TRUE(second.HasEnded());

    service.answers["reclaim"] = R"({"products":[{"product_id":"gold","type":"durable","transaction_id":"t"},
        {"type":"durable","transaction_id":"t"},{"product_id":"gold","transaction_id":"t"},
        {"product_id":"gold","type":"durable"}]})";
    const auto bought = account.RestorePurchases();
    shelf.store->restored.Raise({.HasSucceeded = true, .Pairs = {JsonObject{{"receipt_data", "r"}}}});
    EXPECT_EQ(ResultOf(bought).Value(), std::vector({PurchaseRestored{"gold", "durable", "t"}}));

    const auto silent = account.RestorePurchases();
    shelf.store->restored.Raise({.HasSucceeded = true, .IsUserInitiated = false, .Receipt = "all"});
    EXPECT_FALSE(silent.HasEnded()) << "those receipts came by themselves";
    EXPECT_EQ(service.asked.back(), "reclaim all0") << "and belong to the player all the same";
    Play(shelf.settings.LongestSilence + 50ms);
    EXPECT_FALSE(ResultOf(silent).IsSuccessful());
    shelf.store->canRestore = false;
    EXPECT_FALSE(ResultOf(account.RestorePurchases()).IsSuccessful());
    EXPECT_EQ(shelf.telemetry.Of("count.iap_purchase").back().GetString("class"), "False");
}

TEST_F(StoreAccountTest, AsksWhoStillGetsTheFirstPrice) {
    EXPECT_TRUE(account.SubscriptionIntroductoryPricingEligibility().IsEmpty());
    service.answers["eligibility"] = R"({"vip":true})";
    Play(6s);
    EXPECT_TRUE(account.SubscriptionIntroductoryPricingEligibility().GetBool("vip")) << "asked by itself, and again";
}

// Google tells each receipt again whenever it is asked, Apple may not.
TEST(StoreAccountPatience, FitsTheStore) {
    const FrameClock clock;
    for (const auto& [store, reclaims, eligibilities] :
         {std::tuple{Store::GooglePlay, 6, 3}, {Store::Apple, 101, 3}, {Store::Amazon, 6, 0}}) {
        Shelf shelf(store);
        const auto restored = shelf.account.RestorePurchases();
        shelf.store->restored.Raise({.HasSucceeded = true, .Receipt = "all"});
        for (int minute = 0; minute < 10 * 60; ++minute)
            Frame(1min);
        EXPECT_EQ(ResultOf(restored).Error(), "refused");
        EXPECT_EQ(shelf.service.asked.filter("reclaim").size(), reclaims) << NameOf(store).toStdString();
        EXPECT_EQ(shelf.service.asked.filter("eligibility").size(), eligibilities) << NameOf(store).toStdString();
    }
    TakeLog();
}

TEST_F(StoreAccountTest, LeadsToTheStoreInTheWeb) {
    service.answers["country"] = R"({"country":"TUR"})";
    const BrellRequest request{.DeepLink = "game://shop?xt=a%26b&utm_source=mail&other=1&meta2=x",
                               .AdditionalQueryParameters = {{"tab", "gold"}}};
    const auto link = [&](Shelf& other) { return ResultOf(other.account.GetBrellData(request)).Value().BrellURI; };
    EXPECT_EQ(link(shelf), "https://store/7?xt=a%26b&duuid=&token=t&player_id=5&currency=TRY&country_of_purchase=TUR"
                           "&locale=en_US&tab=gold&utm_source=mail&meta2=x");
    const struct {
        Store store;
        const char* country; // as the store knows it
        const char* origin;
        const char* asked;
    } cases[] = {{Store::Amazon, "DEU", "&currency=TRY&country_of_purchase=TUR&", "country TRY DEU"},
                 {Store::Apple, "DEU", "&currency=TRY&country_of_purchase=DEU&", ""},
                 {Store::Apple, "", "&currency=TRY&country_of_purchase=TUR&", "country TRY "},
                 {Store::DirectPay, "", "&currency=USD&country_of_purchase=US&", ""}};
    for (const auto& [store, country, origin, asked] : cases) {
        Shelf other(store);
        other.store->country = country;
        other.service.answers = service.answers;
        EXPECT_TRUE(link(other).contains(origin)) << origin;
        EXPECT_EQ(other.service.asked.filter("country").join(""), asked);
    }
    service.answers["country"] = R"({"country":"DEU","currency":"EUR"})";
    EXPECT_TRUE(link(shelf).contains("&currency=EUR&country_of_purchase=DEU&")) << "the service knows better";
    shelf.store->isSilent = true;
    const auto late =
        account.GetBrellData({.DeepLink = "game://shop", .IncludePlayerId = false, .IncludeLocale = false});
    Play(shelf.settings.BrellDataTimeout + 50ms);
    EXPECT_EQ(ResultOf(late).Value().BrellURI, "https://store/7?xt=&duuid=&token=t") << "nobody waits for the country";
    shelf.store->isSilent = false;
    service.answers.erase("country");
    EXPECT_TRUE(link(shelf).contains("&player_id=5&locale=")) << "a link without an origin is better than none";
    Shelf bare(Store::GooglePlay); // its catalogue's currency is not the one in which the player pays
    bare.store->products = StoreBase::Products::Success({});
    Shelf closed(Store::DirectPay, false);
    for (Shelf* other : {&bare, &closed}) {
        other->service.answers["country"] = R"({"country":"TUR"})";
        EXPECT_TRUE(link(*other).contains("&player_id=5&locale="));
    }
    EXPECT_FALSE(ResultOf(closed.account.RestorePurchases()).IsSuccessful());
    for (const char* deepLink : {"", "http://["})
        EXPECT_FALSE(ResultOf(account.GetBrellData({.DeepLink = deepLink})).IsSuccessful());
    shelf.client.session = std::make_shared<ServiceSession>(Xid(77), Snid::Anonymous, Snuid("9"));
    EXPECT_FALSE(ResultOf(account.GetBrellData(request)).IsSuccessful()) << "nobody is logged in";
    EXPECT_FALSE(TakeLog().join('\n').contains("token="));
}

TEST_F(StoreAccountTest, OnlyAStoreInTheWebIsToldWhereItsBuyerIs) {
    EXPECT_EQ(ResultOf(account.UpdateWebCurrency("")).Info().Message(),
              "Unable to update the Web Store's Currency. code=iap_update_web_currency_null_or_empty\n"
              "Unable to update the Locale for Mobile Stores. code=iap_update_web_currency_unsupported");
    Shelf web(Store::DirectPay);
    EXPECT_FALSE(ResultOf(web.account.UpdateWebLocale("")).IsSuccessful());
    EXPECT_EQ(ResultOf(web.account.UpdateWebLocale("tr_TR")).Value(), PurchasableItemsStatus::Successful);
    EXPECT_TRUE(ResultOf(web.account.UpdateWebCountry("TR")).IsSuccessful());
    EXPECT_EQ(web.service.Web.Locale, "tr_TR");
    EXPECT_EQ(web.service.Web.Country, "TR");
}

} // namespace
