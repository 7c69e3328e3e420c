#pragma once

#include "engine/panels/PanelView.h"
#include "engine/panels/Panels.h"
#include "game/foundation/performance/FpsLogger.h"
#include "game/foundation/performance/PerformanceSystem.h"

class FpsOverlayView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(int frameRate MEMBER _frameRate NOTIFY changed)
    Q_PROPERTY(bool isCalibrationOn MEMBER _isCalibrationOn NOTIFY changed)

public:
    void SetFrameRate(int framesPerSecond);
    void SetCalibrationOn(bool isOn);

Q_SIGNALS:
    void calibrationPressed();
    void changed();

private:
    int _frameRate = 0;
    bool _isCalibrationOn = false;
};

// Shows testers the frame rate and logs it for each screen. It can also hold the game at its best quality, to see how a
// slow device copes with that.
class FpsOverlay {
public:
    FpsOverlay(Panels& panels, PerformanceSystem& performance);
    ~FpsOverlay();

    static PanelRow Row();

private:
    void SwitchCalibration();

    FpsLogger _logger;
    PerformanceSystem& _performance;
    std::shared_ptr<FpsOverlayView> _view;

public:
    Lifetime lifetime;
};
