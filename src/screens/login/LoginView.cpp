#include "screens/login/LoginView.h"

namespace {

constexpr double reportedSpeed = 0.5; // of the bar, each second
constexpr double creepingSpeed = 0.005;
constexpr int creepingStep = 10;
constexpr int creepingEnd = 99;

} // namespace

void LoginView::SetButtonsVisibility(bool areVisible) {
    _hasButtons = areVisible;
    Q_EMIT changed();
}

void LoginView::OfferFacebook(bool isOffered) {
    _offersFacebook = isOffered;
    Q_EMIT changed();
}

void LoginView::StartProgress() {
    ++_run;
    _progress = 0;
    _isLoading = true;
    _hasButtons = false;
    Q_EMIT progressChanged();
    Q_EMIT changed();
}

void LoginView::StopProgress() {
    ++_run;
    _isLoading = false;
    Q_EMIT changed();
}

Task<void> LoginView::UpdateProgress(int percentage) { return Run(percentage, reportedSpeed, ++_run); }

Task<void> LoginView::Run(int percentage, double speed, int run) {
    for (;;) {
        const double target = percentage / 100.0;
        auto last = FrameClock::Instance().Now();
        while (_progress < target) {
            co_await NextFrame();
            if (run != _run)
                co_return;
            const auto now = FrameClock::Instance().Now();
            _progress += std::chrono::duration<double>(now - std::exchange(last, now)).count() * speed;
            Q_EMIT progressChanged();
        }
        _progress = target;
        Q_EMIT progressChanged();
        if (percentage >= creepingEnd)
            co_return;
        percentage = std::min(percentage + creepingStep, creepingEnd);
        speed = creepingSpeed;
    }
}

#include "moc_LoginView.cpp"
