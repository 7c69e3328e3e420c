#pragma once

#include "game/player/LoginEvents.h"
#include "game/store/BillingManager.h"
#include "sdk/core/Timer.h"

class Prefs;
struct WebCall;

// What can be bought today, with the store's prices. It is fetched at a login if there is nothing yet or if it is an
// hour old, and after each purchase.
class ProductInventory {
public:
    static constexpr auto LastSyncKey = "PrefKeyLastFetchedProductInventoryTime"; // in the preferences

    ProductInventory(LoginEvents& login, WebService& web, BillingManager& billing, const CurrentUser& user,
                     Prefs& prefs);

    Task<void> SyncProductsAndCampaigns();            // ends when the products are published, or stay as they were
    bool ProductsLoaded() const { return _isLoaded; } // for this player
    bool HasSyncTimeExpired() const;

    // One campaign's package, even one that not everybody gets. Nothing if there is none.
    Task<std::optional<ProductPackage>> FetchCampaign(const WebCall& call, const QString& campaignName) {
        return Fetch(&call, campaignName);
    }

    const std::vector<ProductPackage>& AllPackages() const { return _billing.Catalog().Packages(); }
    bool IsPaid(const QString& productId) const { // since this list was asked for
        return _billing.LastPaymentFor(productId) > _paymentsBefore;
    }
    std::vector<ProductItem> DefaultProducts() const { return ProductsOf("DEFAULT"); } // chips
    std::vector<ProductItem> TicketProducts() const { return ProductsOf("MONEY"); }
    std::optional<ProductItem> GetSocialPackageProductItem() const;
    bool HasInterstitialAdRemoverProductItem() const;
    std::optional<ProductItem>
    GetSpinWheelStepProductItem(const QString& productId) const; // if just one package has it

    Event<> OnProductsAreUpdated;

private:
    Task<void> Sync();
    Task<std::optional<ProductPackage>> Fetch(const WebCall* call, QString campaignName);
    void Publish();
    std::vector<ProductItem> ProductsOf(const QString& package) const;
    void WarnOf(const char* lookup, const QString& reason) const; // that it has found nothing

    WebService& _web;
    BillingManager& _billing;
    const CurrentUser& _user;
    Prefs& _prefs;
    std::optional<Task<void>> _syncing;
    Timer _again;
    bool _isLoaded = false;
    int _paymentsBefore = 0; // this list was asked for

public:
    Lifetime lifetime;
};
