#include "screens/wheel/SpinWheelView.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/util/Formats.h"

#include <cmath>

namespace {

// The same lengths as those of their sounds.
constexpr auto openingTime = 950ms;
constexpr auto closingTime = 580ms;
constexpr auto coverTime = 900ms;
constexpr auto uncoverTime = 880ms;

constexpr double fullTurn = 360;
constexpr int turnsBefore = 4;
constexpr auto turnTime = 1500ms; // for one turn at full speed
constexpr double swing = 12;      // so far beyond its place, before it swings back
constexpr auto swingTime = 188ms;

constexpr int totalSteps = 10;
constexpr auto totalStep = 250ms;

constexpr auto multiplierStart = 250ms;
constexpr auto multiplierStep = 300ms;
constexpr auto prizeTime = 1600ms; // enough to read the prize
constexpr auto growTime = 1000ms;

constexpr auto completeTime = 350ms;
constexpr auto unlockDelay = 600ms;
constexpr auto unlockTime = 550ms;
constexpr auto badgeTime = 400ms;
constexpr auto bonusFlight = 3750ms;

SoundType SoundOf(int32_t multiplier) {
    return static_cast<SoundType>(std::min(multiplier - 1, static_cast<int32_t>(SoundType::RiskyHit10)));
}

} // namespace

void SpinWheelView::Move(double& value, double to) {
    value = to;
    Q_EMIT moved();
}

Task<void> SpinWheelView::Appear() {
    AudioManager::PlaySfx(SoundType::SpinWheelOpen);
    return Animate(0, 1, openingTime, QEasingCurve::OutBack, [this](double share) { Move(_presence, share); });
}

Task<void> SpinWheelView::Disappear() {
    if (_isSilent)
        co_return;
    AudioManager::PlaySfx(SoundType::SpinWheelClose);
    co_await Animate(1, 0, closingTime, QEasingCurve::InBack, [this](double share) { Move(_presence, share); });
}

Task<void> SpinWheelView::Cover() {
    return Animate(0, 1, coverTime, QEasingCurve::InOutQuad, [this](double share) { Move(_cover, share); });
}

Task<void> SpinWheelView::Uncover() {
    return Animate(1, 0, uncoverTime, QEasingCurve::InOutQuad, [this](double share) { Move(_cover, share); });
}

void SpinWheelView::SetTotal(int64_t total) {
    _total = Formats::DecimalFormat(total);
    Q_EMIT countChanged();
}

// --- The wheel

Task<void> SpinWheelView::Turn(size_t slice) {
    const double start = std::fmod(_angle, fullTurn);
    const double goal = -fullTurn * static_cast<double>(slice) / static_cast<double>(_scene.Slices.size());
    const double rest = std::fmod(goal - start + 2 * fullTurn, fullTurn);
    const double end = start + turnsBefore * fullTurn + rest;
    const auto length = std::chrono::duration_cast<std::chrono::milliseconds>((end - start) / fullTurn * turnTime);
    const auto turn = [this](double angle) { Move(_angle, angle); };
    TickAlong();
    co_await Animate(start, end + swing, length + swingTime, QEasingCurve::OutCubic, turn);
    co_await Animate(end + swing, end, swingTime, QEasingCurve::InOutSine, turn);
}

Task<void> SpinWheelView::TickAlong() {
    double now = 0;
    for (const double time : AudioManager::TicksOf(SoundType::SpinWheelSpinning)) {
        co_await Delay(std::chrono::milliseconds(std::lround((time - std::exchange(now, time)) * 1000)));
        Q_EMIT ticked();
    }
}

// The last multiplier stays until the prize has grown, and both go together.
Task<void> SpinWheelView::Multiply(int64_t amount, int32_t multiplier) {
    const auto end = prizeTime + multiplierStep * (multiplier - 1) + 650ms;
    CountMultiplier(multiplier);
    CountMultiplied(amount, multiplier);
    co_await Delay(end);
    _multiplier = 0;
    _multiplied.clear();
    Q_EMIT countChanged();
}

Task<void> SpinWheelView::CountMultiplier(int32_t multiplier) {
    co_await Delay(multiplierStart);
    for (int32_t number = 2; number <= multiplier; ++number) {
        _multiplier = number;
        Q_EMIT countChanged();
        co_await Delay(multiplierStep);
        AudioManager::PlaySfx(SoundOf(number));
        if (number == 2)
            co_await Delay(multiplierStep * 5 / 2 - multiplierStart - multiplierStep);
    }
}

Task<void> SpinWheelView::CountMultiplied(int64_t amount, int32_t multiplier) {
    for (int32_t number = 1; number <= multiplier; ++number) {
        _multiplied = Formats::DecimalFormat(amount * number);
        Q_EMIT countChanged();
        co_await Delay(multiplierStart);
    }
    Q_EMIT prizeGrowing();
    co_await Delay(growTime);
    AudioManager::PlaySfx(SoundType::RiskyHitImpact, HapticPresetType::LightImpact);
}

// --- Counting

Task<void> SpinWheelView::CountTotal(int64_t from, int64_t to) {
    for (int step = 1; step <= totalSteps; ++step) {
        SetTotal(step == totalSteps ? to : from + (to - from) / totalSteps * step);
        co_await Delay(totalStep);
    }
}

// --- Steps

void SpinWheelView::SetStep(size_t step, const QString& state) {
    std::vector<SpinWheelStepRow> steps = _steps.Rows();
    if (step >= steps.size())
        return;
    steps.at(step).Standing = state;
    SetSteps(std::move(steps));
}

Task<void> SpinWheelView::CompleteStep(size_t step) {
    AudioManager::PlaySfx(SoundType::SpinWheelEventCompleted);
    SetStep(step, "done");
    Q_EMIT stepCompleted(static_cast<int>(step));
    co_await Delay(completeTime);
}

Task<void> SpinWheelView::UnlockStep(size_t step) {
    Q_EMIT stepUnlocked(static_cast<int>(step));
    co_await Delay(unlockDelay);
    AudioManager::PlaySfx(SoundType::SpinWheelStepUnlocked);
    co_await Delay(unlockTime);
    SetStep(step, "open");
}

Task<void> SpinWheelView::FlyBonus(int32_t bonus) {
    _bonus = bonus;
    Q_EMIT countChanged();
    co_await Delay(bonusFlight);
    _bonus = 0;
    Q_EMIT countChanged();
}

Task<void> SpinWheelView::ChangeMultiplier(size_t step, int32_t multiplier) {
    std::vector<SpinWheelStepRow> steps = _steps.Rows();
    steps.at(step).Multiplier = multiplier;
    SetSteps(std::move(steps));
    AudioManager::PlaySfx(SoundType::SpinWheelEventCompleted);
    Q_EMIT stepGrown(static_cast<int>(step));
    co_await Delay(badgeTime);
}

#include "moc_SpinWheelView.cpp"
