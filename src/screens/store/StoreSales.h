#pragma once

#include "game/Client.h"
#include "screens/doors/Campaigns.h"
#include "screens/doors/PurchaseDoor.h"
#include "screens/hud/HudController.h"

// What is still to come when the store has closed: chips that fly, purchases that are confirmed later, and the rewards
// of offers.
class StoreSales {
public:
    explicit StoreSales(Client& client);

    // The store hears how it has ended, and says whether it is still there. If not, the goods land by themselves.
    Task<void> Sell(ProductItem product, AnalyticsEvent event, bool isAtTable,
                    std::function<bool(const PurchaseEnd& end)> tellStore);

    // With the sound of a purchase. At a table, where its balances are out of sight, a line tells of it.
    static Task<void> Land(std::vector<BalanceChange> changes, std::chrono::milliseconds longestWait = 2s);
    static BalanceChange ChangeOf(const ProductItem& product);

private:
    Task<Campaign::Flight> TellLateDeliveries();
    Task<Campaign::Flight> ClaimOffers();
    Task<void> GiveOffers(CurrencyType type, int64_t amount);

    Client& _client;

public:
    Lifetime lifetime;
};
