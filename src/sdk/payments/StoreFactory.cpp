#include "sdk/payments/StoreFactory.h"

#include "sdk/payments/AmazonStore.h"
#include "sdk/payments/AppleStore.h"
#include "sdk/payments/GooglePlayStore.h"
#include "sdk/payments/SimulationStore.h"

std::unique_ptr<StoreBase> CreateStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                                       const NativeObjects& objects, InAppPurchaseServiceBase& service,
                                       const PurchaseReports& reports) {
    const auto isMissing = [](const char* adapter) {
        Log<StoreBase>::Error("Unable to reflect {0}, returning SimulationStore", adapter);
    };
    switch (settings.Store) {
    case Store::Apple:
    case Store::AppleMac:
        return std::make_unique<AppleStore>(settings, bridge, std::make_unique<AppleStoreAdapter>(), reports);
    case Store::GooglePlay:
        return std::make_unique<GooglePlayStore>(settings, bridge, objects, reports);
    case Store::Amazon:
        return std::make_unique<AmazonStore>(settings, bridge, objects, reports);
    case Store::Microsoft:
    case Store::Simulator:
        break;
    case Store::Facebook:
        isMissing("FacebookStore");
        break;
    case Store::DirectPay:
        isMissing("DirectPay Store");
        break;
    case Store::Steam:
        isMissing("Steam Store");
        break;
    case Store::MicrosoftUWP:
        isMissing("UWP Store");
        break;
    default:
        Log<StoreBase>::Error("Unsupported store {0}, returning SimulationStore", settings.Store);
    }
    return std::make_unique<SimulationStore>(service, reports, std::make_unique<SimulatorStoreController>());
}
