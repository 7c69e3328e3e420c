#pragma once

#include "sdk/ads/MoskManager.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/http/WebClient.h"
#include "standin/Standin.h"
#include "standin/platform/SimulatedAds.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

// A network for ads that behaves in one way, and the game's side of its SDK.
struct AdNetwork {
    explicit AdNetwork(const char* word, const char* value = "") : standin({.Words = {{{"ads", word}, value}}}) {}

    void Start() { manager.Start(7, "1.0", {"1001", "token"}); }
    static void Pass(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s)
            Frame(1s);
    }

    FrameClock clock;
    Standin standin;
    WebClient web;
    Preferences preferences;
    std::shared_ptr<SimulatedAds> ads =
        std::make_shared<SimulatedAds>(standin.games, standin.web.server.Url(), web, preferences);
    MoskManager manager{ads};
};
