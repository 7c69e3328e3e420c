#pragma once

#include "sdk/analytics/AnalyticsSettings.h"
#include "sdk/analytics/GamePhase.h"
#include "sdk/analytics/Histogram.h"

#include <compare>

// How long frames take, for each phase of the game. Reports become rarer the longer the game runs.
class FrameTimes {
public:
    struct Key {
        GamePhase Phase = GamePhase::InGame;
        QString UserData;

        bool operator==(const Key&) const = default;
        std::weak_ordering operator<=>(const Key& other) const {
            if (Phase != other.Phase)
                return Phase <=> other.Phase;
            return UserData.compare(other.UserData) <=> 0;
        }
    };
    struct Statistics {
        Key Of;
        int64_t Samples = 0;
        std::array<int64_t, 6> Milliseconds{}; // average, the fastest 50, 90, 95 and 99 percent, maximum
    };

    explicit FrameTimes(const AnalyticsSettings& settings) : _settings(settings) {}

    void Begin(std::chrono::milliseconds now);

    // The statistics when they are due, otherwise none.
    std::vector<Statistics> Add(const Key& key, double milliseconds, std::chrono::milliseconds now);

    size_t BucketOf(double milliseconds) const;

private:
    std::vector<Statistics> TakeAll();

    const AnalyticsSettings& _settings;
    std::map<Key, Histogram> _times;
    int64_t _samples = 0; // since the last report
    double _sum = 0;
    std::chrono::milliseconds _lastReport{};
    double _limiter = 0;
};
