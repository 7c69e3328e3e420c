#pragma once

#include "screens/table/felt/TableView.h"

#include <QPointF>
#include <QRectF>

NAMED_ENUM(HostessState, Happy, Sad)
NAMED_ENUM(HostessPosition, CenterMidRight, CenterMidLeft, BottomLeft, CenterRight, CenterLeft, BottomMidRight)

// Parts of a table that can be lit or pointed at, besides tiles.
enum class Spot {
    DrawPile,
    Indicator,
    LeftPile,
    RightPile,
    OpenRuns,
    OpenPairs,
    Join,
    GiveBack,
    Score,
    Stake,
    Multiplier,
    RightSeat,
    OwnSeat
};

// The guide above the table of a lesson: the hostess speaks, what matters is lit, and a hand shows the move.
class LessonGuide : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString speech MEMBER _speech NOTIFY changed)
    Q_PROPERTY(QString answer MEMBER _answer NOTIFY changed) // for the player to press, where no move is asked for
    Q_PROPERTY(QString mood MEMBER _mood NOTIFY changed)     // "smiling" or "explaining"
    Q_PROPERTY(int place MEMBER _place NOTIFY changed)       // of the hostess, from the left edge
    Q_PROPERTY(bool isAtRight MEMBER _isAtRight NOTIFY changed)
    Q_PROPERTY(bool isSmall MEMBER _isSmall NOTIFY changed)
    Q_PROPERTY(bool isSpeaking MEMBER _isSpeaking NOTIFY changed)
    Q_PROPERTY(bool isDark MEMBER _isDark NOTIFY changed)
    Q_PROPERTY(bool canLeave MEMBER _canLeave NOTIFY changed)
    Q_PROPERTY(QVariantList lit MEMBER _lit NOTIFY litChanged)    // rects
    Q_PROPERTY(QVariantList hand MEMBER _hand NOTIFY handChanged) // a point to tap, or two points to drag between

public:
    void Say(const QString& speech, HostessPosition position, HostessState state, const QString& answer);
    void BeSilent();
    void SetDark(bool isDark);
    void SetLit(QVariantList places);
    void SetHand(QVariantList points);
    void AllowToLeave();
    bool MayLeave() const { return _canLeave; }
    int Answers() const { return _answers; } // number of answers so far

    Q_INVOKABLE void giveAnswer();

    static QRectF PlaceOf(Spot spot, const TableLayout& table);

Q_SIGNALS:
    void leavePressed();
    void linkSelected(const QString& name);
    void changed();
    void litChanged();
    void handChanged();

private:
    QString _speech;
    QString _answer;
    QString _mood = "smiling";
    int _place = 160;
    bool _isAtRight = false;
    bool _isSmall = false;
    bool _isSpeaking = false;
    bool _isDark = false;
    bool _canLeave = false;
    QVariantList _lit;
    QVariantList _hand;
    int _answers = 0;
};
