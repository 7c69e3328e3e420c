#include "game/store/ProductInventory.h"

#include "game/foundation/Logger.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/web/StoreCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "game/store/PackagedProducts.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr int64_t syncExpireTime = 3600; // seconds
constexpr auto askAgain = 30s;

} // namespace

ProductInventory::ProductInventory(LoginEvents& login, WebService& web, BillingManager& billing,
                                   const CurrentUser& user, Prefs& prefs)
    : _web(web),
      _billing(billing),
      _user(user),
      _prefs(prefs) {
    login.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) {
        if (!_isLoaded || HasSyncTimeExpired())
            SyncProductsAndCampaigns();
    });
    login.loggedOut.Subscribe(lifetime, [this] {
        _isLoaded = false;
        _syncing.reset();
        _again.Cancel();
    });
    billing.OnCatalogUpdated.Subscribe(lifetime, [this] {
        if (_isLoaded || (_syncing && !_syncing->HasEnded())) // between two players nobody buys
            Publish();
    });
}

bool ProductInventory::HasSyncTimeExpired() const {
    return TimeUtil::CurrentTimestamp() - _prefs.GetLong(LastSyncKey) > syncExpireTime;
}

Task<void> ProductInventory::SyncProductsAndCampaigns() {
    if (!_syncing || _syncing->HasEnded())
        _syncing = Sync();
    return *_syncing;
}

Task<void> ProductInventory::Sync() {
    const int payments = _billing.Payments();
    auto answer = co_await _web.AskForPlayer<FetchProductsResponse>(WebCalls::Products, {{"uid", _user.UserId}});
    if (answer) {
        _prefs.SetLong(LastSyncKey, TimeUtil::CurrentTimestamp());
        _paymentsBefore = payments;
    } else if (_isLoaded) {
        co_return Publish();             // what was sold to this player before is better than what lies in the package
    } else if (!AllPackages().empty()) { // what another player was offered
        co_return _again.Start(askAgain, [this] { SyncProductsAndCampaigns(); });
    } else {
        answer = PackagedProducts();
    }
    co_await _web.UnlessLoggedOut(_billing.Update(answer->AllPackages()));
    if (!_isLoaded)
        Publish(); // without a store there are the prices of the web service
}

void ProductInventory::Publish() {
    _isLoaded = true;
    OnProductsAreUpdated.Raise();
}

Task<std::optional<ProductPackage>> ProductInventory::Fetch(const WebCall* call, QString campaignName) {
    if (!_isLoaded)
        co_await SyncProductsAndCampaigns(); // or the first list would take this campaign's package away
    const auto answer = co_await _web.AskForPlayer<FetchProductsResponse>(*call, {{"uid", _user.UserId}});
    const ProductPackage* package = answer ? answer->Find(campaignName) : nullptr;
    if (!package)
        co_return std::nullopt;
    co_await _web.UnlessLoggedOut(_billing.Put(*package));
    const ProductPackage* priced = _billing.Catalog().GetPackageByName(campaignName);
    co_return priced ? *priced : *package; // a new list may have come meanwhile, without it
}

std::vector<ProductItem> ProductInventory::ProductsOf(const QString& package) const {
    const ProductPackage* found = _billing.Catalog().GetPackageByName(package);
    return found ? found->products : std::vector<ProductItem>();
}

void ProductInventory::WarnOf(const char* lookup, const QString& reason) const {
    Logger::Warn(QString("[ProductInventory] %1 Failed. %2")
                     .arg(lookup, AllPackages().empty() ? "AllPackages not ready yet. (null)" : reason));
}

std::optional<ProductItem> ProductInventory::GetSocialPackageProductItem() const {
    const auto products = ProductsOf("SOCIAL_PACKAGE");
    if (!products.empty())
        return products.front();
    WarnOf("GetSocialPackageProductItem", "Social Package Product not found in ProductInventory.");
    return std::nullopt;
}

bool ProductInventory::HasInterstitialAdRemoverProductItem() const {
    const bool isThere = !ProductsOf("INTERSTITIAL_AD_REMOVER").empty();
    if (!isThere)
        WarnOf("HasInterstitialAdRemoverProductItem", "Interstitial Ad Remover Product not found in ProductInventory.");
    return isThere;
}

std::optional<ProductItem> ProductInventory::GetSpinWheelStepProductItem(const QString& productId) const {
    std::vector<ProductItem> matches;
    for (const ProductPackage& package : AllPackages()) {
        const auto found = std::ranges::find(package.products, productId, &ProductItem::id);
        if (found != package.products.end())
            matches.push_back(*found);
    }
    if (matches.size() == 1)
        return matches.front();
    WarnOf("GetSpinWheelStepProductItem",
           QString("Step Wheel Product Package product items count: %1.").arg(matches.size()));
    return std::nullopt;
}
