#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/tasks/RetryHelper.h"

#include <limits>

// Where the device buys.
NAMED_ENUM(Store, Apple, AppleMac, GooglePlay, Amazon, Facebook, Microsoft, Simulator, DirectPay, Steam, MicrosoftUWP)

// Which of the maker's payments services is asked.
NAMED_ENUM(PaymentsEnvironment, Production, Staging, Smoke, Smoke2, Smoke3, Smoke4, Smoke5, Smoke6, Local, Dev)

// How patient the purchases are, and what they carry along.
struct InAppPurchaseSettings {
    static constexpr auto PackageVersion = "2024.1.0";

    ::Store Store = ::Store::GooglePlay;
    PaymentsEnvironment Environment = PaymentsEnvironment::Production;
    int32_t DevEnvironmentSlice = 1;          // which of the several services for developers
    QString LocalEnvironmentIp = "127.0.0.1"; // a developer's own service; if empty, that of the other environments
    QString GameVersion;
    QString GameSkuLabel;    // of one of several editions
    QString GooglePublicKey; // of the application at the store
    QString Folder;          // for what is cached between two runs; if empty, nothing is kept

    QString CorvaneAppId;    // the application at the maker
    QString ClientSharedKey; // with it the maker signs what the application sells
    QString AssetUrl; // where the list of what is sold can be downloaded: scheme and host, without a slash behind them
    QString WebStoreHost; // of the maker's store in the web

    bool DetectIrregularActivity = true; // telemetry tells whose purchase it was, as a hash
    std::chrono::milliseconds ScreenResultCacheTime = std::chrono::milliseconds::max();

    std::chrono::milliseconds StoreInitTimeout = 15s;
    std::chrono::milliseconds StoreFetchProductsTimeout = 10s;
    std::chrono::milliseconds CatalogTimeout = 10s;
    std::chrono::milliseconds BrellDataTimeout = 2s;
    // A store that has shown its sheet and keeps silent is given up: so long after the player is back in the game, or
    // at the latest so long after it was asked.
    std::chrono::milliseconds SilenceAfterResume = 30s;
    std::chrono::milliseconds LongestSilence = 5min;
    std::chrono::milliseconds LongestProof = 20s; // how long the buyer waits for it; the game goes on asking

    static constexpr int32_t Unlimited = std::numeric_limits<int32_t>::max();
    RetryPolicy Catalog{3, 1s, 2, 1s};
    RetryPolicy StoreCatalog{3, 5s, 2, 1min};
    RetryPolicy StoreInit{Unlimited, 1s, 2, 5min};
    RetryPolicy RefreshCatalog{Unlimited, 1s, 2, 5min}; // every five minutes while all is well
    RetryPolicy SubscriptionIntroPricingEligibility{2, 5s, 2, 10s};
    RetryPolicy Transaction{100, 60s, 2, 5min};
    RetryPolicy Consume{Unlimited, 1s, 2, 5min};

    QString ActiveStoreName() const; // as the store is called on the wire
    bool IsActiveStoreMobile() const;
    QString CachedCatalogFilePath() const { return Folder.isEmpty() ? QString() : Folder + "/IAP/cachedCatalog.json"; }
    QString GameSku() const;
    QString CatalogFile() const { return GameSku() + ".json"; }
    QString LocalUrl() const; // empty in all environments but the local one
    QString CatalogUrl() const;
    QString CorvaneStoreBaseUrl() const; // of the maker's store in the web
};
