#pragma once

#include "sdk/core/FrameClock.h"

#include <QQuickItem>
#include <QtQmlIntegration>

// A count of tickets that shows how some are spent: first "- 2", then the old count, which runs down to the rest.
// TicketCounter.qml gives it its looks.
class TicketOnlyLoseHandler : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER _text NOTIFY changed)
    Q_PROPERTY(bool isTextShown MEMBER _isTextShown NOTIFY changed) // fades out before it changes
    Q_PROPERTY(bool isLoss MEMBER _isLoss NOTIFY changed)           // `text` is the loss, not the rest
    Q_PROPERTY(bool isSpending MEMBER _isSpending NOTIFY changed)
    Q_PROPERTY(int effectTime MEMBER _effectTime NOTIFY changed) // how long the sparks fly

public:
    void SetTickets(int64_t tickets);
    Task<void> SpendTickets(int64_t lost, int64_t before);

Q_SIGNALS:
    void changed();

private:
    Task<void> ChangeTo(QString text, bool isLoss);
    Task<void> CountDown(int64_t lost, int64_t before);

    QString _text;
    bool _isTextShown = true;
    bool _isLoss = false;
    bool _isSpending = false;
    int _effectTime = 1500;

public:
    Lifetime lifetime;
};
