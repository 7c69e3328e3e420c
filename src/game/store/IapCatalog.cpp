#include "game/store/IapCatalog.h"

#include "sdk/core/threading/TimeUtil.h"

void IapCatalog::Update(const std::vector<const ProductPackage*>& packages) {
    _packages.clear();
    for (const ProductPackage* package : packages)
        Put(*package);
}

void IapCatalog::Put(const ProductPackage& package) {
    if (package.products.empty() || package.name.isEmpty())
        return;
    const auto same = std::ranges::find(_packages, package.name, &ProductPackage::name);
    if (same == _packages.end())
        _packages.push_back(package);
    else
        *same = package;
}

const ProductPackage* IapCatalog::GetPackageByName(const QString& name) const {
    const auto found = std::ranges::find(_packages, name, &ProductPackage::name);
    return found == _packages.end() ? nullptr : &*found;
}

const ProductItem* IapCatalog::GetItemByProductId(const QString& id) const {
    for (const ProductPackage& package : _packages) {
        const auto found = std::ranges::find(package.products, id, &ProductItem::id);
        if (found != package.products.end())
            return &*found;
    }
    return nullptr;
}

// Offers and wheels find their purchases again by what goes along here.
Task<FetchCatalogProductsResult> IapCatalog::FetchProducts() const {
    std::vector<CatalogProduct> products;
    const auto add = [&](const ProductItem& item) {
        if (!item.IsValid())
            return;
        CatalogProduct& product = products.emplace_back();
        product.ProductCode = product.ProductId = product.Name = item.id;
        product.UsdAmount = item.UsdPrice();
        product.Category = item.type;
        product.Tags = {item.type};
        product.Metadata = {{"chip_amount", item.AmountAsLong()}, {"campaign_name", item.campaign}};
    };
    for (const ProductPackage& package : _packages)
        std::ranges::for_each(package.products, add);
    if (_offer && !GetItemByProductId(_offer->id))
        add(*_offer);
    if (_packages.empty() && !_offer)
        co_return FetchCatalogProductsResult::Failure(FetchCatalogProductsError::EmptyResponse,
                                                      "Catalog response is empty.");
    if (products.empty())
        co_return FetchCatalogProductsResult::Failure(FetchCatalogProductsError::NoProducts);
    co_return FetchCatalogProductsResult::Success({products, TimeUtil::CurrentDateTime()});
}

void IapCatalog::UpdateStoreProductInfo(const std::vector<PurchasableItem>& items) {
    for (ProductPackage& package : _packages) {
        for (ProductItem& product : package.products) {
            const auto item = std::ranges::find(items, product.id, &PurchasableItem::ProductId);
            if (item != items.end() && item->StoreInfo)
                product.Store = StorePrice{item->PriceAmount, item->Currency};
        }
    }
}
