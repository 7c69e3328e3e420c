#include "engine/popups/Transition.h"

#include "engine/sound/AudioManager.h"
#include "sdk/core/Retire.h"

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
            [](PanelView& view) { view.setProperty("coverage", 0.5); }};
}

// One that is asked for while it closes turns round and covers the screen again.
Task<void> Transition::Open() {
    _blocker = _stage.Block(Layer::Transition, 100);
    if (!_view) {
        co_await NextFrame();
        if (!_view)
            _view = _panels.Create(_panel);
    }
    if (_view)
        co_await _view->Show();
}

Task<void> Transition::Close() {
    if (_view)
        co_await _view->Hide();
    _blocker = {};
    if (auto view = std::exchange(_view, nullptr))
        Retire(std::move(view));
}

#include "moc_Transition.cpp"
