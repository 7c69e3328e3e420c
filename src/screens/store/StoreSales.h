#pragma once

#include "game/Client.h"
#include "screens/doors/Campaigns.h"
#include "screens/doors/PurchaseDoor.h"
#include "screens/hud/HudController.h"

// What comes after the store has closed: chips that fly, payments that are completed late, and rewards of the offer
// wall.
class StoreSales {
public:
    explicit StoreSales(Client& client);

    // `tellStore` gives the store the result, and returns whether it is still open. If not, the goods fly from here.
    Task<void> Sell(ProductItem product, AnalyticsEvent event, bool isAtTable,
                    std::function<bool(const PurchaseEnd& end)> tellStore);
    static BalanceChange ChangeOf(const ProductItem& product);

private:
    Task<Campaign::Flight> TellLateDeliveries();
    Task<Campaign::Flight> ClaimOffers();
    Task<void> GiveOffers(CurrencyType type, int64_t amount);

    Client& _client;

public:
    Lifetime lifetime;
};
