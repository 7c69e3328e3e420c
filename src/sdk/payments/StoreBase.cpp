#include "sdk/payments/StoreBase.h"

#include "sdk/core/logging/Log.h"

std::vector<StoreProduct> StoreBase::ProductsIn(const JsonList& list, const StoreProductKeySchema& keys,
                                                const QString& code) {
    std::vector<StoreProduct> products;
    for (const JsonValue& each : list) {
        const auto* object = each.As<JsonObject>();
        if (!object) {
            Log<StoreBase>::Error("A product is no JSON object. code={0} category=product_not_dictionary", code);
            continue;
        }
        const StoreProduct product = StoreProduct::FromDictionary(*object, keys);
        if (product.IsValid())
            products.push_back(product);
        else
            Log<StoreBase>::Warn("StoreProduct is not valid. ProductId={0}. Reason: {1}, code={2} "
                                 "category=store_product_not_valid",
                                 product.ProductId, product.GetErrorReasonString(), code);
    }
    return products;
}
