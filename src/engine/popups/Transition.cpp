#include "engine/popups/Transition.h"

#include "engine/sound/AudioManager.h"
#include "sdk/core/Retire.h"

namespace {

constexpr auto slideDuration = 260ms;
constexpr double slideWidth = 64;

} // namespace

Task<void> TransitionView::Appear() {
    if (_hasTiles)
        AudioManager::PlaySfx(SoundType::TileTransitionOpen);
    return Cover(1);
}

Task<void> TransitionView::Disappear() {
    if (_hasTiles)
        AudioManager::PlaySfx(SoundType::TileTransitionClose);
    return Cover(0);
}

Task<void> TransitionView::Cover(double coverage) {
    return Animate(_coverage, coverage, _hasTiles ? 600ms : 300ms,
                   _hasTiles ? QEasingCurve::Linear : QEasingCurve::OutExpo, [this](double value) {
                       _coverage = value;
                       Q_EMIT coverageChanged();
                   });
}

PanelRow Transition::FadeRow() {
    return {PanelName::TransitionPanel,
            QUrl("qrc:/qt/qml/Okey/Engine/popups/FadePanel.qml"),
            {Layer::Transition, 100},
            [](PanelView& view) { view.setProperty("coverage", 0.5); }};
}

PanelRow Transition::TileRow() {
    return {PanelName::TileTransitionPanel,
            QUrl("qrc:/qt/qml/Okey/Engine/popups/TileTransitionPanel.qml"),
            {Layer::Transition, 100},
            [](PanelView& view) { view.setProperty("coverage", 0.6); }};
}

Transition::Transition(Panels& panels, Stage& stage, PanelName panel) : _panels(panels), _stage(stage), _panel(panel) {
    _moved->Set();
}

Task<void> Transition::Move(bool isOpen) {
    const Task<void> present = _moved->GetTask();
    if (isOpen == _isOpen)
        return present;
    _isOpen = isOpen;
    const auto cutOff = std::exchange(_moved, std::make_unique<TaskSource<void>>());
    const Task<void> moved = _moved->GetTask();
    if (isOpen)
        Cover();
    else
        Uncover();
    cutOff->Set();
    return moved;
}

Task<void> Transition::Cover() {
    _blocker = _stage.Block(Layer::Transition, 100);
    if (!_view) {
        co_await NextFrame();
        if (!_isOpen || _view)
            co_return;
        _view = _panels.Create(_panel);
    }
    if (_view)
        co_await _view->Show();
    _moved->Set();
}

Task<void> Transition::Uncover() {
    if (_view)
        co_await _view->Hide();
    _blocker = {};
    if (auto view = std::exchange(_view, nullptr))
        Retire(std::move(view));
    _moved->Set();
}

Task<void> Transition::SlideAside() {
    QQuickItem& screens = _stage.Items(Layer::UI);
    const Undo putBack([&screens] {
        screens.setX(0);
        screens.setOpacity(1);
    });
    const auto start = FrameClock::Instance().Now();
    for (auto passed = 0ms; passed < slideDuration; passed = FrameClock::Instance().Now() - start) {
        const double share = QEasingCurve(QEasingCurve::OutQuad).valueForProgress(1.0 * passed / slideDuration);
        screens.setX(-slideWidth * share);
        screens.setOpacity(1 - share);
        co_await NextFrame();
    }
}

#include "moc_Transition.cpp"
