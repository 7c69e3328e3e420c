#pragma once

#include "game/foundation/web/StoreRecords.h"
#include "sdk/payments/CatalogService.h"

// What the game sells, in packages. Each product has the store's price as soon as that is known.
class IapCatalog {
public:
    void Update(const std::vector<const ProductPackage*>& packages); // those without products are left out
    void Put(const ProductPackage& package);                         // in place of the one with its name
    // An offer may be shown for longer than it stands in a package. The store has to know it all the same.
    void KeepForSale(const ProductItem& offer) { _offer = offer; }

    const std::vector<ProductPackage>& Packages() const { return _packages; }
    const ProductPackage* GetPackageByName(const QString& name) const;
    const ProductItem* GetItemByProductId(const QString& id) const;

    Task<FetchCatalogProductsResult> FetchProducts() const; // all of it, as the store's adapter wants it
    void UpdateStoreProductInfo(const std::vector<PurchasableItem>& items);

private:
    std::vector<ProductPackage> _packages;
    std::optional<ProductItem> _offer; // that was wanted last

public:
    Lifetime lifetime;
};
