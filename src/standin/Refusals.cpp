#include "standin/Refusals.h"

#include <QStringList>

#include <algorithm>

namespace {

constexpr std::chrono::seconds tooLate{21}; // nobody waits longer than 20 s

} // namespace

bool Refusals::Add(const QString& words) {
    const QStringList parts = words.split(':');
    const QStringList fate = parts.value(1).split('=');
    Refusal refusal{parts[0], 0, {}, parts.value(2) == "once"};
    bool isKnown = fate.size() == 1;
    if (fate[0] == "silent")
        refusal.Error = Silence;
    else if (fate[0] == "lost")
        refusal.Delay = Lost;
    else if (fate[0] == "late" && isKnown)
        refusal.Delay = tooLate;
    else if (fate[0] == "late")
        refusal.Delay = std::chrono::seconds(fate.value(1).toUShort(&isKnown));
    else
        refusal.Error = parts.value(1).toInt(&isKnown);
    const bool doesSomething = refusal.Error == Silence || refusal.Error > 0 || refusal.Delay.count() > 0;
    if (parts[0].isEmpty() || parts.size() != (refusal.IsOnce ? 3 : 2) || !isKnown || !doesSomething)
        return false;
    _refusals.push_back(std::move(refusal));
    return true;
}

std::optional<Refusals::Refusal> Refusals::Take(const QString& request, bool isAnswer) {
    const auto found = std::ranges::find_if(_refusals, [&](const Refusal& each) {
        return each.Request == request && (each.Delay.count() > 0) == isAnswer;
    });
    if (found == _refusals.end())
        return std::nullopt;
    const Refusal refusal = *found;
    if (refusal.IsOnce)
        _refusals.erase(found);
    return refusal;
}

std::optional<int32_t> Refusals::ErrorFor(const QString& request) {
    const auto refusal = Take(request, false);
    return refusal ? std::optional(refusal->Error) : std::nullopt;
}

std::chrono::milliseconds Refusals::DelayOf(const QString& answer) {
    const auto refusal = Take(answer, true);
    return refusal ? refusal->Delay : std::chrono::milliseconds(0);
}
