#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"

class SpinWheelTutorialView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString look MEMBER _look NOTIFY changed) // of the wheel's pictures
    Q_PROPERTY(QString timeLeft MEMBER _timeLeft NOTIFY changed)

public:
    void Show(const QString& look, std::chrono::seconds rest);

Q_SIGNALS:
    void wheelPressed();
    void changed();

private:
    QString _look;
    QString _timeLeft;
};

// Reminds players who have spun before, but not today, that the wheel is still there.
class SpinWheelTutorialPopup : public Popup<SpinWheelTutorialView> {
public:
    explicit SpinWheelTutorialPopup(Client& client) : _client(client) {}

    PanelName Panel() const override { return PanelName::SpinWheelTutorialPopupView; }
    static PanelRow Row();

    bool IsWheelWanted() const { return _isWheelWanted; } // valid once the popup has closed

private:
    void OnViewLoaded() override;
    void OnClosed() override;

    Client& _client;
    bool _isWheelWanted = false;
    Timer _second;
};
