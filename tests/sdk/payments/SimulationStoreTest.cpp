#include "sdk/payments/SimulationStore.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/payments/InAppPurchaser.h"
#include "sdk/payments/PlatformStore.h"
#include "sdk/payments/ScriptedService.h"
#include "sdk/payments/StoreFactory.h"
#include "support/AnsweringClient.h"

namespace {

struct Director : SimulatorStoreController {
    explicit Director(SimulatorPurchaseConfig& next) : next(next) {}
    ~Director() override { lifetime.End(); }
    Task<SimulatorPurchaseConfig> OnPurchase(PurchaseRequest request) override {
        asked = request;
        co_return next;
    }
    Task<SimulatorPurchaseConfig> OnUnconsumed(PurchaseRequest) override { co_return next; }

    SimulatorPurchaseConfig& next;
    PurchaseRequest asked;
};

class SimulationStoreTest : public PlatformStore {
protected:
    SimulationStoreTest() { Listen(store); }
    ~SimulationStoreTest() override { store.lifetime.End(); }

    ScriptedService service;
    SimulatorPurchaseConfig next;
    SimulationStore store{service, reports, std::make_unique<Director>(next)};
};

TEST_F(SimulationStoreTest, SellsAsItsControllerWants) {
    using Status = SimulatorPurchaseStatus;
    const struct {
        SimulatorPurchaseConfig config;
        TransactionState state;
    } cases[] = {{{Status::Success}, TransactionState::Completed},
                 {{Status::Failed}, TransactionState::Failed},
                 {{Status::Cancelled}, TransactionState::Cancelled},
                 {{Status::PurchaseWarning}, TransactionState::Warning},
                 {{Status::PurchasePendingApproval}, TransactionState::PendingApproval},
                 {{Status::Failed, true, 1h}, TransactionState::Completed}};
    const CatalogProduct product{.ProductCode = "p", .ProductId = "p"};
    for (const auto& [config, state] : cases) {
        next = config;
        transactions.clear();
        store.Purchase({PurchasableItem(product, {})});
        EXPECT_TRUE(transactions.empty()) << "no store answers while it is asked";
        Play(50ms);
        ASSERT_EQ(transactions.size(), 1);
        EXPECT_EQ(NameOf(transactions.front().State), NameOf(state));
        EXPECT_EQ(transactions.front().ProductId, "p");
    }
    EXPECT_TRUE(transactions.front().IsFromElsewhere);
    EXPECT_GT(transactions.front().Purchase->DelayedUntil, transactions.front().Purchase->Date);
    EXPECT_EQ(telemetry.Of("count.iap_purchase").back().GetString("family"), "complete");
    next = {Status::Unknown};
    transactions.clear();
    store.Purchase({PurchasableItem(product, {})});
    Play(50ms);
    EXPECT_TRUE(transactions.empty());
}

TEST_F(SimulationStoreTest, EachEndReachesTheBuyer) {
    using Status = SimulatorPurchaseStatus;
    const InAppPurchaseSettings settings{.Store = Store::Simulator};
    AnsweringClient client;
    Preferences preferences("");
    auto director = std::make_unique<Director>(next);
    const PurchaseRequest& asked = director->asked;
    InAppPurchaser purchaser(settings, std::make_unique<SimulationStore>(service, reports, std::move(director)),
                             service, client, preferences, reports, [this] { return service.Sell({}); });
    purchaser.Initialize();
    const struct {
        SimulatorPurchaseConfig config;
        TransactionState state;
        std::chrono::milliseconds after;
    } cases[] = {{{Status::Success}, TransactionState::Completed, 50ms},
                 {{Status::Failed}, TransactionState::Failed, 50ms},
                 {{Status::Cancelled}, TransactionState::Cancelled, 50ms},
                 {{Status::PurchaseWarning}, TransactionState::Pending, 50ms},
                 {{Status::PurchasePendingApproval}, TransactionState::Pending, 50ms},
                 {{Status::Success, true}, TransactionState::Pending, settings.LongestSilence + 50ms},
                 {{Status::Unknown}, TransactionState::Pending, settings.LongestSilence + 50ms}};
    for (const auto& [config, state, after] : cases) {
        next = config;
        const auto purchase = purchaser.Purchase({PurchasableItem({.ProductCode = "p", .ProductId = "p"}, {})});
        Play(after);
        ASSERT_TRUE(purchase.HasEnded()) << NameOf(config.Status).toStdString();
        EXPECT_EQ(NameOf(ResultOf(purchase).State), NameOf(state));
    }
    EXPECT_TRUE(asked.Additional.UserHash.startsWith("u-"));
    service.proofs = {CreateTransactionResult::Failure(CreateTransactionError::Pending)};
    next = {};
    purchaser.Purchase({PurchasableItem({.ProductCode = "p", .ProductId = "p"}, {})});
    Play(50ms);
    const DiagnosticInfo& info = purchaser.GetDiagnosticInfo();
    EXPECT_EQ(std::tuple(info.ActiveStoreName, info.IsActiveStoreMobile, info.IsStoreInitialized, info.PendingSave,
                         info.PendingComplete),
              std::tuple("simulator", true, true, 1, 0));
    TakeLog();
}

TEST_F(SimulationStoreTest, KnowsHowABuyerPaysInTheWeb) {
    const auto params = AdditionalPurchaseParams::FromDictionary("u-1", Json::Object(R"({
        "vendors":[7,{"name":"STRIPE","preferred":true,"metadata":{"key":1}}],
        "player_data":{"receipt_email":"a@b","saved_cards":[{"id":"1","brand":"visa","card_number":"42"}]}})"));
    EXPECT_EQ(params.Vendors, std::vector({Vendor{"STRIPE", true, {{"key", 1}}, {}, {}}}));
    EXPECT_EQ(params.Email, "a@b");
    EXPECT_EQ(params.SavedCards, std::vector({WebStoreCardInfo{"1", "visa", "42"}}));
}

TEST_F(SimulationStoreTest, AsksTheServiceForItsPrices) {
    EXPECT_EQ(ResultOf(store.FetchStoreProducts({"p"})).Error(), FetchStoreProductsError::InvalidResponse);
    service.answers["products"] = R"({"products":[null,{"product_id":"p","name":"n","description":"d",
        "display_price":"1","currency":"EUR","price_amount":1}]})";
    store.PostInitialize();
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(ResultOf(store.FetchStoreProducts({"p"})).Value(),
                  std::vector({StoreProduct{"p", "n", "d", "1", "EUR", 1}}));
    Play(50ms);
    EXPECT_EQ(transactions.size(), 1) << "what was left open comes once";
    EXPECT_TRUE(TakeLog().join('\n').contains("product_not_dictionary"));
}

TEST_F(SimulationStoreTest, StandsInForStoresThatThisGameCannotReach) {
    const struct {
        Store store;
        const char* name;
        bool isMobile;
        bool isThere;
        const char* missing = nullptr;
    } cases[] = {{Store::Apple, "apple", true, false},
                 {Store::GooglePlay, "google_play", true, false},
                 {Store::Amazon, "amazon", true, false},
                 {Store::Microsoft, "microsoft", true, true},
                 {Store::Simulator, "simulator", true, true},
                 {Store::Facebook, "facebook", false, true, "FacebookStore"},
                 {Store::DirectPay, "direct_pay", false, true, "DirectPay Store"},
                 {Store::Steam, "steam", false, true, "Steam Store"},
                 {Store::MicrosoftUWP, "microsoft_store", false, true, "UWP Store"}};
    for (const auto& [wanted, name, isMobile, isThere, missing] : cases) {
        const InAppPurchaseSettings settings{.Store = wanted, .GameSkuLabel = "tablet"};
        const auto made = CreateStore(settings, bridge, {}, service, reports);
        EXPECT_EQ(made->IsThere(), isThere) << name;
        const QString log = TakeLog().join('\n');
        EXPECT_TRUE(missing ? log.contains(QString("Unable to reflect %1, returning SimulationStore").arg(missing))
                            : log.isEmpty())
            << name;
        EXPECT_EQ(settings.ActiveStoreName(), name);
        EXPECT_EQ(settings.IsActiveStoreMobile(), isMobile) << name;
        EXPECT_EQ(settings.CatalogFile(), QString(name).toUpper() + "-tablet.json");
        made->lifetime.End();
    }
}

} // namespace
