#include "standin/Refusals.h"

#include <QStringList>

#include <algorithm>

bool Refusals::Add(const QString& words) {
    const QStringList parts = words.split(':');
    const bool isOnce = parts.value(2) == "once";
    bool isNumber = false;
    const int32_t error = parts.value(1) == "silent" ? Silence : parts.value(1).toInt(&isNumber);
    if (parts[0].isEmpty() || parts.size() != (isOnce ? 3 : 2) || (error != Silence && (!isNumber || error < 1)))
        return false;
    _refusals.push_back({parts[0], error, isOnce});
    return true;
}

std::optional<int32_t> Refusals::ErrorFor(const QString& request) {
    const auto found = std::ranges::find(_refusals, request, &Refusal::Request);
    if (found == _refusals.end())
        return std::nullopt;
    const int32_t error = found->Error;
    if (found->IsOnce)
        _refusals.erase(found);
    return error;
}
