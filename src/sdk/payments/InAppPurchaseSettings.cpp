#include "sdk/payments/InAppPurchaseSettings.h"

#include <QUrl>

namespace {

struct StoreKind {
    const char* Name;
    bool IsMobile = true;
};

StoreKind KindOf(Store store) {
    static constexpr std::array<StoreKind, 10> kinds{{{"apple"},
                                                      {"apple_mac"},
                                                      {"google_play"},
                                                      {"amazon"},
                                                      {"facebook", false},
                                                      {"microsoft"},
                                                      {"simulator"},
                                                      {"direct_pay", false},
                                                      {"steam", false},
                                                      {"microsoft_store", false}}};
    return kinds.at(static_cast<size_t>(store));
}

} // namespace

QString InAppPurchaseSettings::ActiveStoreName() const { return KindOf(Store).Name; }

bool InAppPurchaseSettings::IsActiveStoreMobile() const { return KindOf(Store).IsMobile; }

QString InAppPurchaseSettings::GameSku() const {
    const QString sku = ActiveStoreName().toUpper();
    return GameSkuLabel.isEmpty() ? sku : sku + '-' + GameSkuLabel;
}

QString InAppPurchaseSettings::LocalUrl() const {
    const bool isLocal = Environment == PaymentsEnvironment::Local && !LocalEnvironmentIp.isEmpty();
    return isLocal ? "https://" + LocalEnvironmentIp : QString();
}

QString InAppPurchaseSettings::CatalogUrl() const {
    const QString host = LocalUrl().isEmpty() ? AssetUrl : LocalUrl() + "/iap";
    const bool isForPlayers =
        Environment == PaymentsEnvironment::Production || Environment == PaymentsEnvironment::Local;
    const char* folder = isForPlayers ? "" : Environment == PaymentsEnvironment::Staging ? "/staging" : "/smoke";
    return host + folder + "/catalog/" + CorvaneAppId + '/' + CatalogFile();
}

QString InAppPurchaseSettings::CorvaneStoreBaseUrl() const {
    const char* stage = Environment == PaymentsEnvironment::Production ? ""
                        : Environment == PaymentsEnvironment::Staging  ? "staging."
                                                                       : "dev.";
    return "https://" + QString(stage) + WebStoreHost + '/' + QUrl::toPercentEncoding(CorvaneAppId);
}
