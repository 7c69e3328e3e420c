#include "engine/kit/TicketOnlyLoseHandler.h"

#include "game/foundation/util/Formats.h"
#include "sdk/core/Saturated.h"
#include "sdk/core/Timer.h"

namespace {

using Seconds = std::chrono::duration<double>;

constexpr auto fadeTime = 500ms;
constexpr auto lossTime = 1s; // enough to read how many tickets go
constexpr Seconds CurrencyAnimationDuration = 0.7s;
constexpr Seconds shortestStep(1.0 / 60);
constexpr auto shortestRest = 100ms;

std::chrono::milliseconds ToMilliseconds(Seconds time) { return std::chrono::round<std::chrono::milliseconds>(time); }

} // namespace

void TicketOnlyLoseHandler::SetTickets(int64_t tickets) {
    _text = Formats::ChipFormat(tickets);
    Q_EMIT changed();
}

Task<void> TicketOnlyLoseHandler::SpendTickets(int64_t lost, int64_t before) {
    co_await ChangeTo("- " + Formats::ChipFormat(lost), true);
    co_await Delay(lossTime);
    co_await ChangeTo(Formats::ChipFormat(before), false);
    _isSpending = true;
    Q_EMIT changed();
    co_await CountDown(lost, before);
    SetTickets(Saturated::Difference(before, lost));
    co_await Delay(std::max<std::chrono::milliseconds>(
        std::chrono::milliseconds(_effectTime) - ToMilliseconds(CurrencyAnimationDuration), shortestRest));
    _isSpending = false;
    Q_EMIT changed();
}

// Ends when the old text has faded out; QML fades in the new one.
Task<void> TicketOnlyLoseHandler::ChangeTo(QString text, bool isLoss) {
    _isTextShown = false;
    Q_EMIT changed();
    co_await Delay(fadeTime);
    _text = text;
    _isLoss = isLoss;
    _isTextShown = true;
    Q_EMIT changed();
}

// The steps become larger towards the end.
Task<void> TicketOnlyLoseHandler::CountDown(int64_t lost, int64_t before) {
    if (lost < 1)
        co_return;
    const Seconds step = std::clamp(CurrencyAnimationDuration / double(lost), shortestStep, CurrencyAnimationDuration);
    const double increment = double(lost) / (std::floor(CurrencyAnimationDuration / step) + 1);
    const int64_t rest = Saturated::Difference(before, lost);
    int64_t count = before;
    for (int number = 1; count > rest; ++number) {
        SetTickets(count);
        co_await Delay(ToMilliseconds(step));
        count = Saturated::Difference(count, Saturated::Whole<int64_t>(increment * number));
    }
}

#include "moc_TicketOnlyLoseHandler.cpp"
