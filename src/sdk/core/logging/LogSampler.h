#pragma once

#include <QString>

#include <optional>
#include <random>

namespace Dresk {

// Keeps a share of the lines: each by chance, or all lines of some players and none of the others.
class LogSampler {
public:
    LogSampler(double sampleRate, bool sampleByUser) : _sampleRate(sampleRate), _sampleByUser(sampleByUser) {}

    // Without a player the last answer holds.
    bool IsSampled(const QString& userId) {
        if (!_sampleByUser)
            return Draw(_random);
        if (!userId.isEmpty() && userId != _userId) {
            _userId = userId;
            std::mt19937 random(static_cast<uint32_t>(qHash(userId, 0)));
            _isUserSampled = Draw(random);
        }
        return _isUserSampled;
    }

private:
    bool Draw(std::mt19937& random) const {
        return std::uniform_real_distribution<double>(0, 1)(random) <= _sampleRate;
    }

    double _sampleRate;
    bool _sampleByUser;
    std::mt19937 _random{std::random_device()()};
    QString _userId;
    bool _isUserSampled = false;
};

} // namespace Dresk
