#include "sdk/analytics/FrameTimes.h"

#include <cmath>

namespace {

// A display of 60 Hz needs 16.67 ms for a frame. It counts as 16, and so do its half and quarter speeds below the next
// whole number.
struct Pace {
    double milliseconds;
    double roundedUp;
};
constexpr std::array paces{Pace{1000.0 / 60, 17}, Pace{1000.0 / 30, 34}, Pace{1000.0 / 15, 67}};

} // namespace

void FrameTimes::Begin(std::chrono::milliseconds now) {
    _lastReport = now;
    _limiter = 1;
}

size_t FrameTimes::BucketOf(double milliseconds) const {
    double bucket = std::ceil(milliseconds);
    for (const auto& [pace, roundedUp] : paces) {
        if (milliseconds < pace && bucket == roundedUp)
            bucket = roundedUp - 1;
    }
    return static_cast<size_t>(std::min(bucket, _settings.MaxFrameTimeStored - 1.0));
}

std::vector<FrameTimes::Statistics> FrameTimes::Add(const Key& key, double milliseconds,
                                                    std::chrono::milliseconds now) {
    auto times = _times.find(key);
    if (times == _times.end())
        times = _times.emplace(key, Histogram(static_cast<size_t>(_settings.MaxFrameTimeStored))).first;
    times->second.Add(BucketOf(milliseconds), milliseconds);
    ++_samples;
    _sum += milliseconds;
    const bool isFast = _sum / static_cast<double>(_samples) < _settings.LowFrameRateInMs;
    const auto interval = isFast ? _settings.SendFpsForHighFrameRates : _settings.SendFpsForLowFrameRates;
    if (now - _lastReport < interval * _limiter)
        return {};
    _limiter *= _settings.FrameRateLimiterMultiplier;
    _lastReport = now;
    return TakeAll();
}

std::vector<FrameTimes::Statistics> FrameTimes::TakeAll() {
    std::vector<Statistics> all;
    for (auto& [key, times] : _times) {
        const int64_t samples = times.Samples();
        if (samples == 0)
            continue;
        int64_t sum = 0;
        for (size_t i = 0; i < times.Size(); ++i)
            sum += static_cast<int64_t>(i) * times.CountIn(i);
        const auto fastest = [&](int64_t percent) {
            return static_cast<int64_t>(times.BucketOf(RankOf(percent, samples), 1));
        };
        all.push_back({key,
                       samples,
                       {sum / samples, fastest(50), fastest(90), fastest(95), fastest(99),
                        static_cast<int64_t>(times.Max() + 0.5)}});
        times.Clear();
    }
    _samples = 0;
    _sum = 0;
    return all;
}
