#pragma once

#include "game/Client.h"
#include "game/messages/CurrencyUpdate.h"
#include "screens/doors/Campaigns.h"
#include "screens/doors/PurchaseDoor.h"
#include "sdk/core/Undo.h"

// What is still to come when the store has closed: chips that fly, purchases that are confirmed later, and the rewards
// of offers.
class StoreSales {
public:
    explicit StoreSales(Client& client);

    // The store hears how it has ended, and says whether it is still there. If not, the goods land by themselves.
    Task<void> Sell(ProductItem product, AnalyticsEvent event, std::function<bool(const PurchaseEnd& end)> tellStore);

    // With the sound of a purchase. Where there are no balances to see, it ends at once.
    static Task<void> Land(std::vector<CurrencyUpdateModel> changes);
    CurrencyUpdateModel ChangeOf(const ProductItem& product) const;
    CurrencyUpdateModel Gain(CurrencyType type, int64_t amount) const;    // from what the player sees now
    CurrencyUpdateModel Arrival(CurrencyType type, int64_t amount) const; // of what he has bought earlier

private:
    Task<Campaign::Flight> TellLateDeliveries();
    Task<Campaign::Flight> ClaimOffers();
    Task<void> GiveOffers(CurrencyType type, int64_t amount);

    Client& _client;

public:
    Lifetime lifetime;
};
