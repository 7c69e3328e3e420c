#pragma once

#include "sdk/core/FrameClock.h"

#include <QEasingCurve>

#include <QPainterPath>
#include <QQuickItem>
#include <QtQmlIntegration>

// Carries its content through points and tells when it reaches each. Between two journeys the content waits unseen
// where it stands in the panel; the points are counted from there.
//
//     JourneyView { wayPoints: [{ x: 300, y: -80, duration: 500, easing: Easing.OutQuad }, …]; ArtPicture { … } }
class JourneyView : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList wayPoints MEMBER _wayPoints)
    Q_PROPERTY(bool isCurved MEMBER _isCurved) // one curve through all, with one easing
    Q_PROPERTY(int easing MEMBER _easing)
    Q_PROPERTY(int restTime MEMBER _restTime) // at the last point

public:
    JourneyView() { setVisible(false); }

    Task<void> Travel(); // a new journey ends the one under way
    Q_INVOKABLE void play() { Travel(); }

Q_SIGNALS:
    void started();
    void reached(int wayPoint);
    void finished();

private:
    struct Stage {
        QPainterPath way;
        std::chrono::milliseconds duration;
        QEasingCurve easing;
        std::vector<double> ends; // of the way points, as shares of the way
    };

    std::vector<Stage> Stages() const;
    Task<void> Pass(Stage stage, int firstWayPoint, int journey);

    QVariantList _wayPoints;
    bool _isCurved = false;
    int _easing = QEasingCurve::Linear;
    int _restTime = 0;
    QPointF _home;
    int _journey = 0;
    bool _isUnderWay = false;

public:
    Lifetime lifetime;
};
