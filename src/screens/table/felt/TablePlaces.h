#pragma once

#include <QObject>
#include <QRectF>

// Where things lie on the table, in pixels of the canvas: upper left corners. On a 4:3 screen the table is as high as
// the screen. There the board keeps its size and covers nothing, and the seats lie flat above and below it.
struct TablePlaces {
    Q_GADGET
    Q_PROPERTY(bool isHigh MEMBER isHigh CONSTANT)
    Q_PROPERTY(double drop MEMBER drop CONSTANT)
    Q_PROPERTY(QPointF boardFoot MEMBER boardFoot CONSTANT)
    Q_PROPERTY(QRectF rack MEMBER rack CONSTANT)
    Q_PROPERTY(QPointF drawPile MEMBER drawPile CONSTANT)
    Q_PROPERTY(QList<QPointF> piles MEMBER piles CONSTANT)
    Q_PROPERTY(QList<QRectF> seats MEMBER seats CONSTANT)
    Q_PROPERTY(QPointF menu MEMBER menu CONSTANT)
    Q_PROPERTY(QPointF talk MEMBER talk CONSTANT)
    Q_PROPERTY(QPointF stake MEMBER stake CONSTANT)
    Q_PROPERTY(QPointF timeBonus MEMBER timeBonus CONSTANT)
    Q_PROPERTY(QPointF roundsEnd MEMBER roundsEnd CONSTANT)
    Q_PROPERTY(QPointF password MEMBER password CONSTANT)
    Q_PROPERTY(QPointF share MEMBER share CONSTANT)
    Q_PROPERTY(QPointF takenTile MEMBER takenTile CONSTANT)
    Q_PROPERTY(QPointF leftFan MEMBER leftFan CONSTANT)
    Q_PROPERTY(QPointF rightFan MEMBER rightFan CONSTANT)
    Q_PROPERTY(QPointF multiplier MEMBER multiplier CONSTANT)
    Q_PROPERTY(QPointF handScore MEMBER handScore CONSTANT)
    Q_PROPERTY(QPointF ownFace MEMBER ownFace CONSTANT)
    Q_PROPERTY(QPointF microphone MEMBER microphone CONSTANT)
    Q_PROPERTY(QPointF backToResult MEMBER backToResult CONSTANT)

public:
    static constexpr double usualHeight = 1080;

    TablePlaces() = default;
    TablePlaces(double height, bool hasHand); // `hasHand`: the player plays, and does not only watch

    // The left edge of something at a seat's side, towards the middle.
    Q_INVOKABLE double beside(int place, double width, double gap = 10) const;

    bool isHigh = false;
    double drop = 0;             // how much lower the lower part lies than on a usual table
    QPointF boardFoot{960, 774}; // the middle of the board's lower edge
    QRectF rack{236, 796, 1448, 276};
    QPointF drawPile{26, 796};
    QList<QPointF> piles{{1792, 640}, {1792, 136}, {24, 136}, {24, 640}}; // where the seat at that place throws tiles
    QList<QRectF> seats{{1692, 832, 204, 204}, {1692, 352, 204, 204}, {790, 12, 340, 100}, {24, 352, 204, 204}};
    QPointF menu{24, 20};
    QPointF talk{1800, 20};
    QPointF stake{140, 32};
    QPointF timeBonus{380, 32};
    QPointF roundsEnd{1780, 32}; // the right edge of the round's number
    QPointF password{140, 116};
    QPointF share{160, 200};
    QPointF takenTile{32, 520}; // the button to return a taken tile
    QPointF leftFan{48, 448};   // the buttons that show all thrown tiles
    QPointF rightFan{1816, 448};
    QPointF multiplier{174, 760};
    QPointF handScore{1600, 772};
    QPointF ownFace{1660, 704}; // the face that the player has sent
    QPointF microphone{1700, 736};
    QPointF backToResult{1200, 12}; // the button of a player who looks at the table after a game
};
