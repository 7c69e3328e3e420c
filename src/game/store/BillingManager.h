#pragma once

#include "game/player/LoginEvents.h"
#include "game/store/BillingResult.h"
#include "game/store/IapCatalog.h"
#include "sdk/core/Event.h"
#include "sdk/core/Task.h"
#include "sdk/platform/bridge/NativeObjects.h"

#include <deque>

class CurrentUser;
class PluginCallbackBridge;
class Preferences;
class ServiceClientBase;
class TrackServiceBase;
class WebService;
struct DeviceInfo;
struct ServerSettings;

// What the purchases need of the device and of the maker's services.
struct BillingGround {
    QString folder; // for what is kept between two runs; if empty, nothing is kept
    const ServerSettings& servers;
    const DeviceInfo& device;
    Preferences& preferences; // hold who has bought what
    PluginCallbackBridge& plugins;
    NativeObjects nativeObjects;
    ServiceClientBase& platform;
    TrackServiceBase& telemetry;
};

// The game's one way to the platform's store. A purchase always ends, at the latest when the player logs out:
//
//     const BillingResult result = co_await client.billing.PurchaseItem(product);
//
// It changes no balance: that comes from the game server, and waits until a screen plays its animation. What is
// confirmed when nobody waits any more is queued here, until its campaign or a popup takes it.
class BillingManager {
public:
    BillingManager(LoginEvents& login, const BillingGround& ground, WebService& web, const CurrentUser& user);
    ~BillingManager();

    Task<BillingResult> PurchaseItem(ProductItem item);
    void OnAppResumed();

    // These end when the store has told its prices, or does not answer.
    Task<void> Update(const std::vector<const ProductPackage*>& packages);
    Task<void> Put(const ProductPackage& package);
    const IapCatalog& Catalog() const { return _catalog; }
    Event<> OnCatalogUpdated; // the store's prices are there

    bool HasOpenPayment(const QString& productId) const; // paid, and not confirmed yet
    int Payments() const { return _payments; }           // that were confirmed in this run
    int LastPaymentFor(const QString& productId) const;  // which of them was this player's last; 0 for none

    // Purchases of the fortune teller are left out here: `GetRetriedTransaction` finds them.
    bool HasRetriedTransactionInQueue() const;
    std::optional<BillingResult> PeekNextRetriedTransaction(); // each one once
    std::optional<BillingResult> GetRetriedTransaction(const QString& campaignName) const;
    void ConsumeRetriedTransaction(const BillingResult& result);
    Event<BillingResult> OnRetriedTransactionCompleted;
    Event<> OnUnknownTransactionCompleted; // as after the game was installed anew: there is nothing to tell

    Event<CampaignVerificationData> OnCampaignVerificationDataReceived; // extras of an offer, with its purchase

private:
    struct Retried {
        BillingResult Result;
        bool IsHandedOut = false;
    };
    struct Parts;

    Task<void> FetchPrices();
    void ShowPrices();
    void LogPrices();
    Task<BillingStatus> FindAtStore(ProductItem item); // fetched if it is new
    void Count(const BillingResult& paid);
    void OnDelivered(const struct LateDelivery& delivery);
    static bool IsForAll(const Retried& retried);

    const CurrentUser& _user;
    IapCatalog _catalog;
    QString _loggedPrices;
    std::deque<Retried> _retried;
    int _payments = 0;
    std::map<std::pair<QString, QString>, int> _lastPayments; // by player and product
    const std::unique_ptr<Parts> _parts;
    bool _hasStarted = false;

public:
    Lifetime lifetime;
};
