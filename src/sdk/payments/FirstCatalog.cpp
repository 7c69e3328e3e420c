#include "sdk/payments/FirstCatalog.h"

#include "sdk/core/json/Json.h"
#include "sdk/payments/CatalogService.h"

#include <QFile>

namespace {

using FirstCatalogLog = Log<CachedCatalog>;

std::optional<CachedCatalog> PackagedCatalog(const InAppPurchaseSettings& settings) {
    const QString path = "IAP/" + settings.CatalogFile();
    QFile file(":/" + path);
    const JsonObject document = file.open(QFile::ReadOnly) ? Json::Object(file.readAll()) : JsonObject();
    const Catalog catalog = Catalog::FromDictionary(document);
    if (catalog.Products.empty()) {
        FirstCatalogLog::Info("Could not load catalog at {0}. Continuing initialization with no catalog", path);
        return std::nullopt;
    }
    CachedCatalog packaged{{}, catalog.Timestamp};
    for (const CatalogProduct& product : catalog.Products)
        packaged.Items.emplace_back(product, std::nullopt);
    return packaged;
}

void KeepPrices(CachedCatalog& catalog, const CachedCatalog& known) {
    for (PurchasableItem& item : catalog.Items) {
        const auto same = std::ranges::find(known.Items, item.ProductId, &PurchasableItem::ProductId);
        if (same != known.Items.end())
            item = PurchasableItem(*item.CatalogInfo, same->StoreInfo);
    }
}

} // namespace

CachedCatalog FirstCatalog(const InAppPurchaseSettings& settings, const PurchaseReports& reports) {
    auto cached = CachedCatalog::Load(settings.CachedCatalogFilePath());
    if (cached && cached->Items.empty())
        cached.reset();
    auto packaged = PackagedCatalog(settings);
    const bool isPackagedNewer = packaged && (!cached || packaged->CatalogTimestamp > cached->CatalogTimestamp);
    const auto timeOf = [](const std::optional<CachedCatalog>& catalog) {
        return catalog ? catalog->CatalogTimestamp.toString(Qt::ISODate) : QString();
    };
    reports.Send({.Name = "count.iap_initial_catalog",
                  .Kingdom = "initial_catalog",
                  .Phylum = "load",
                  .Class = !isPackagedNewer ? cached ? "cached_selected" : "no_catalog"
                           : cached         ? "default_selected"
                                            : "default_only",
                  .Family = cached && !packaged ? "<none>" : timeOf(packaged),
                  .Genus = timeOf(cached),
                  .Milestone = reports.SessionId});
    if (!isPackagedNewer)
        return cached.value_or(CachedCatalog());
    if (cached)
        KeepPrices(*packaged, *cached);
    return *packaged;
}
