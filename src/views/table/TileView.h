#pragma once

#include <QQuickItem>
#include <qqml.h>

#include <chrono>

// One tile on its way or at rest. TableTile.qml gives it its looks.
class TileView : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString face MEMBER face NOTIFY looksChanged)
    Q_PROPERTY(bool isSquat MEMBER isSquat NOTIFY looksChanged)
    Q_PROPERTY(bool isHeld MEMBER isHeld NOTIFY looksChanged)
    Q_PROPERTY(bool isInvalid MEMBER isInvalid NOTIFY looksChanged)
    Q_PROPERTY(bool isJoinable MEMBER isJoinable NOTIFY looksChanged)
    Q_PROPERTY(bool isNew MEMBER isNew NOTIFY looksChanged) // the one that the player took last

public:
    QString face = "back";
    bool isSquat = false;
    bool isHeld = false;
    bool isInvalid = false;
    bool isJoinable = false;
    bool isNew = false;

    void SetLooks(const QString& newFace, bool newIsSquat, bool newIsHeld, bool newIsInvalid, bool newIsJoinable,
                  bool newIsNew);

    // Its place from now on. It flies there from wherever it is; with the board that it lies on, it goes at once.
    void Settle(QPointF place, double size, double order, bool isCarried, std::chrono::milliseconds delay);
    void PutAt(QPointF place, double size, double order);
    void Update(std::chrono::milliseconds now);
    bool IsMoving() const { return _end > std::chrono::milliseconds(0); }

Q_SIGNALS:
    void looksChanged();

private:
    QPointF _from;
    QPointF _to;
    double _fromSize = 1;
    double _toSize = 1;
    double _order = 0;
    std::chrono::milliseconds _begin{};
    std::chrono::milliseconds _end{}; // 0 at rest
};
