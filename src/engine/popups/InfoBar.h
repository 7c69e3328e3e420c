#pragma once

#include "engine/panels/PanelView.h"
#include "engine/panels/Panels.h"
#include "sdk/core/Single.h"
#include "sdk/core/Timer.h"

#include <deque>

class InfoBarView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER _text NOTIFY changed)
    Q_PROPERTY(bool isShown MEMBER _isShown NOTIFY changed)

public:
    void Show(const QString& text);
    void Hide();

Q_SIGNALS:
    void changed();

private:
    QString _text;
    bool _isShown = false;
};

// Short messages at the top edge, one after another. The same text is not queued twice.
class InfoBar : public Single<InfoBar> {
public:
    explicit InfoBar(Panels& panels) : _panels(panels) {}

    void TriggerMessage(const QString& text);
    static PanelRow Row();

private:
    void ShowNext();

    Panels& _panels;
    std::shared_ptr<PanelView> _panel;
    std::deque<QString> _waiting;
    QString _shown;
    Timer _timer;
};
