#include "debug/FpsOverlay.h"

#include "sdk/core/Retire.h"

void FpsOverlayView::SetFrameRate(int framesPerSecond) {
    _frameRate = framesPerSecond;
    Q_EMIT changed();
}

void FpsOverlayView::SetCalibrationOn(bool isOn) {
    _isCalibrationOn = isOn;
    Q_EMIT changed();
}

PanelRow FpsOverlay::Row() {
    return {PanelName::FpsOverlay,
            QUrl("qrc:/qt/qml/Okey/Debug/FpsOverlayPanel.qml"),
            {Layer::Transition, 110},
            [](PanelView& view) { qobject_cast<FpsOverlayView*>(&view)->SetFrameRate(60); }};
}

FpsOverlay::FpsOverlay(Panels& panels, PerformanceSystem& performance)
    : _performance(performance),
      _view(std::dynamic_pointer_cast<FpsOverlayView>(panels.Create(PanelName::FpsOverlay))) {
    if (!_view)
        return;
    _view->SetCalibrationOn(_performance.IsCalibrationOn());
    QObject::connect(_view.get(), &FpsOverlayView::calibrationPressed, _view.get(), [this] { SwitchCalibration(); });
    _logger.OnSnap.Subscribe(lifetime, [this](int framesPerSecond) { _view->SetFrameRate(framesPerSecond); });
    FpsLogger::StartFpsSnapsWithInterval(500ms);
}

FpsOverlay::~FpsOverlay() {
    if (_view)
        Retire(std::move(_view));
}

void FpsOverlay::SwitchCalibration() {
    if (_performance.IsCalibrationOn())
        _performance.Disable();
    else
        _performance.Enable();
    _view->SetCalibrationOn(_performance.IsCalibrationOn());
}

#include "moc_FpsOverlay.cpp"
