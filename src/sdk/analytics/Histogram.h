#pragma once

#include <algorithm>
#include <cstdint>
#include <numeric>
#include <vector>

// How often something took how long. It never overflows: a full one forgets half of what it knows.
class Histogram {
public:
    explicit Histogram(size_t buckets) : _counts(buckets), _totals(buckets) {}

    void Add(size_t bucket, double value) {
        bucket = std::min(bucket, _counts.size() - 1);
        if (_counts[bucket] == UINT16_MAX) {
            for (uint16_t& count : _counts)
                count /= 2;
            for (double& total : _totals)
                total /= 2;
        }
        ++_counts[bucket];
        _totals[bucket] += value;
        _max = std::max(_max, value);
    }

    int64_t Samples() const { return std::accumulate(_counts.begin(), _counts.end(), int64_t{0}); }
    int64_t CountIn(size_t bucket) const { return _counts[bucket]; }
    double Total() const { return std::accumulate(_totals.begin(), _totals.end(), 0.0); }
    double MeanOf(size_t bucket) const { return _totals[bucket] / _counts[bucket]; }
    double Max() const { return _max; }
    size_t Size() const { return _counts.size(); }

    // The bucket of the sample with this rank, where the shortest one has the first rank. A single sample has every
    // rank.
    size_t BucketOf(int64_t rank, int64_t firstRank) const {
        const int64_t samples = Samples();
        int64_t next = firstRank;
        for (size_t i = 0; i < _counts.size(); ++i) {
            next += _counts[i];
            if (_counts[i] > 0 && (samples == 1 || rank < next))
                return i;
        }
        return _counts.size() - 1;
    }

    void Clear() { *this = Histogram(_counts.size()); }

private:
    std::vector<uint16_t> _counts;
    std::vector<double> _totals;
    double _max = 0;
};

// The shares of which a report tells how long they took at most.
constexpr int64_t RankOf(int64_t percent, int64_t samples) {
    return percent == 50 ? samples / 2 : percent == 90 ? 9 * samples / 10 : percent * samples / 100;
}
