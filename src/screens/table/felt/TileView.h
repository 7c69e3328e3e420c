#pragma once

#include <QQuickItem>
#include <QtQmlIntegration>

#include <chrono>

struct TileLooks {
    Q_GADGET
    Q_PROPERTY(QString face MEMBER face)
    Q_PROPERTY(bool isSquat MEMBER isSquat)
    Q_PROPERTY(bool isHeld MEMBER isHeld)
    Q_PROPERTY(bool isHandle MEMBER isHandle)
    Q_PROPERTY(bool isInvalid MEMBER isInvalid)
    Q_PROPERTY(bool isJoinable MEMBER isJoinable)
    Q_PROPERTY(bool isNew MEMBER isNew)
    Q_PROPERTY(bool isTurned MEMBER isTurned)
    Q_PROPERTY(bool isUnnamed MEMBER isUnnamed)

public:
    QString face = "back";
    bool isSquat = false; // the form of tiles on the board
    bool isHeld = false;
    bool isHandle = false; // a press on this tile picks up its whole set
    bool isInvalid = false;
    bool isJoinable = false;
    bool isNew = false;     // the tile that the player took last
    bool isTurned = false;  // the player has turned this okey over
    bool isUnnamed = false; // drawn, but not yet named by the server

    bool operator==(const TileLooks&) const = default;
};

enum class TileMove {
    Carried,  // with the board, at once
    Arranged, // within the hand
    Flown,
    Thrown, // to a pile
};

// One tile on its way or at rest. TableTile.qml draws it.
class TileView : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(TileLooks looks READ Looks NOTIFY looksChanged)

public:
    const TileLooks& Looks() const { return _looks; }
    void SetLooks(const TileLooks& looks);

    // Sets the tile's place from now on. It moves there from wherever it is.
    void Settle(QPointF place, double size, double order, TileMove move, std::chrono::milliseconds delay);
    void PutAt(QPointF place, double size, double order);
    void Update(std::chrono::milliseconds now);
    bool IsMoving() const { return _end > std::chrono::milliseconds(0); }
    bool IsWaiting(std::chrono::milliseconds now) const { return IsMoving() && now < _begin; } // for its turn to start

Q_SIGNALS:
    void looksChanged();

private:
    TileLooks _looks;
    QPointF _from;
    QPointF _to;
    double _fromSize = 1;
    double _toSize = 1;
    double _order = 0;
    std::chrono::milliseconds _begin{};
    std::chrono::milliseconds _end{}; // 0 at rest
};
