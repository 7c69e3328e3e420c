#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/tasks/RetryHelper.h"

#include <limits>

// Where the device buys.
NAMED_ENUM(Store, Apple, AppleMac, GooglePlay, Amazon)

// Which of the maker's payments services is asked.
NAMED_ENUM(PaymentsEnvironment, Production, Staging, Smoke, Smoke2, Smoke3, Smoke4, Smoke5, Smoke6, Local, Dev)

// How patient the purchases are, and what they carry along.
struct InAppPurchaseSettings {
    static constexpr auto PackageVersion = "2024.1.0";

    ::Store Store = ::Store::GooglePlay;
    PaymentsEnvironment Environment = PaymentsEnvironment::Production;
    int32_t DevEnvironmentSlice = 1; // there are several for developers
    QString GameVersion;
    QString GooglePublicKey; // of the application at the store
    QString Folder;          // for what is cached between two runs; without one nothing is

    bool DetectIrregularActivity = true; // telemetry tells whose purchase it was, as a hash
    std::chrono::milliseconds ScreenResultCacheTime = std::chrono::milliseconds::max();

    std::chrono::milliseconds StoreInitTimeout = 15s;
    std::chrono::milliseconds StoreFetchProductsTimeout = 10s;
    // A store that has shown its sheet and keeps silent is given up: so long after the player is back in the game, or
    // at the latest so long after it was asked.
    std::chrono::milliseconds SilenceAfterResume = 30s;
    std::chrono::milliseconds LongestSilence = 5min;

    static constexpr int32_t Unlimited = std::numeric_limits<int32_t>::max();
    RetryPolicy StoreCatalog{3, 5s, 2, 1min};
    RetryPolicy StoreInit{Unlimited, 1s, 2, 5min};
    RetryPolicy RefreshCatalog{Unlimited, 1s, 2, 5min}; // every five minutes while all is well
    RetryPolicy Transaction{100, 60s, 2, 5min};
    RetryPolicy Consume{Unlimited, 1s, 2, 5min};

    // As the store is called on the wire.
    QString ActiveStoreName() const {
        switch (Store) {
        case ::Store::Apple:
            return "apple";
        case ::Store::AppleMac:
            return "apple_mac";
        case ::Store::Amazon:
            return "amazon";
        default:
            return "google_play";
        }
    }
    QString GameSku() const { return ActiveStoreName().toUpper(); }
};
