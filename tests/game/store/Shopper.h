#pragma once

#include "game/LoginFlow.h"
#include "game/player/CurrentUser.h"
#include "game/player/FacebookManager.h"
#include "game/player/LoginService.h"
#include "game/store/ProductInventory.h"
#include "sdk/payments/PassthroughDataRepository.h"
#include "standin/web/TestFacebook.h"
#include "support/Frames.h"
#include "support/TestClient.h"

#include <gtest/gtest.h>

// One run of the game on a device that keeps its files, together with its servers.
class Shopper {
public:
    using Words = std::map<std::pair<QString, QString>, QString>;

    explicit Shopper(const QString& folder, Shop shop = Shop::Ask, const Words& words = {})
        : standin({.Words = With(words, shop)}, folder.isEmpty() ? "" : folder + "/standin.accounts"),
          player(standin, folder) {
        client.facebook.SetFacebookService(std::make_unique<TestFacebook>());
        client.billing.OnRetriedTransactionCompleted.Subscribe(
            lifetime, [this](const BillingResult& result) { later.push_back(result); });
    }

    void LogIn(LoginType type = LoginType::Guest) {
        LoginFlow flow(client, type);
        const Task<LoginOutcome> login = flow.Run();
        ASSERT_TRUE(PlayUntil([&] { return login.HasEnded(); }));
        ASSERT_FALSE(ResultOf(login).Error);
        ASSERT_TRUE(PlayUntil([&] { return client.products.ProductsLoaded(); }, 1min));
    }

    void LogOut() {
        client.game.SilentDisconnect();
        client.login.ClearCache();
        client.LogOut();
    }

    template <class Condition> static bool PlayUntil(Condition isTrue, std::chrono::milliseconds longest = 30s) {
        for (const auto end = FrameClock::Instance().Now() + longest; !isTrue() && FrameClock::Instance().Now() < end;)
            Frame(50ms);
        return isTrue();
    }

    BillingStatus Buy(const QString& product, std::chrono::milliseconds longest = 6min) {
        const Task<BillingResult> purchase =
            client.billing.PurchaseItem(*client.billing.Catalog().GetItemByProductId(product));
        EXPECT_TRUE(PlayUntil([&] { return purchase.HasEnded(); }, longest)) << product.toStdString();
        return purchase.HasEnded() ? ResultOf(purchase).BillingStatus : BillingStatus::Limit;
    }

    static Words With(Words words, Shop shop) {
        words[{"shop", NameOf(shop).toLower()}] = "";
        return words;
    }

    Account& Me() { return *standin.accounts.Find(client.user.UserId.toLongLong()); }
    bool IsEverythingConsumed() { return std::ranges::all_of(standin.accounts.Orders, &StoreOrder::IsConsumed); }
    QString Records() const { return player.ground.preferences.GetString(PassthroughDataRepository::StorageKey); }

    Standin standin;
    TestClient player;
    Client& client = player.client;
    std::vector<BillingResult> later;
    Lifetime lifetime;
};
