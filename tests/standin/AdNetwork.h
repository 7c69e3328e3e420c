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

// What the game tells the SDK, in its order: "showRewardedAd 8 - menu". An ad is its number, another object "-".
class SdkListener {
public:
    explicit SdkListener(SimulatedAds& sdk) {
        sdk.called.Subscribe(lifetime, [this](const QString& method, const PlatformValues& arguments) {
            static const QStringList makers{"new", "activity", "hashCode"};
            if (makers.contains(method))
                return;
            QStringList words(method);
            for (const PlatformValue& each : arguments)
                words += Word(each);
            _said += words.join(' ');
        });
    }

    QStringList Said() { return std::exchange(_said, {}); } // since the last call

private:
    static QString Word(const PlatformValue& value) {
        if (const auto* object = std::get_if<std::shared_ptr<PlatformObject>>(&value)) {
            const int32_t number = *object ? ValueOr((*object)->Call("hashCode"), 0) : 0;
            return number > 0 ? QString::number(number) : "-";
        }
        if (const auto* text = std::get_if<QString>(&value))
            return *text;
        if (const auto* isTrue = std::get_if<bool>(&value))
            return *isTrue ? "true" : "false";
        return QString::number(ValueOr(value, int64_t{ValueOr(value, 0)}));
    }

    QStringList _said;

public:
    Lifetime lifetime;
};
