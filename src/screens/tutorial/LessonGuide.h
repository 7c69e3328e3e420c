#pragma once

#include "screens/table/felt/TableView.h"

#include <QPointF>
#include <QRectF>

NAMED_ENUM(HostessState, Happy, Sad)
NAMED_ENUM(HostessPosition, CenterMidRight, CenterMidLeft, BottomLeft, CenterRight, CenterLeft, BottomMidRight)

// What of a table may lie in the light or be pointed at, beside tiles.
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

// The guide over the table of a lesson: the hostess speaks, what counts lies in the light, a hand shows the move.
class LessonGuide : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString speech MEMBER _speech NOTIFY changed)
    Q_PROPERTY(QString answer MEMBER _answer NOTIFY changed) // of the player, where he has nothing else to do
    Q_PROPERTY(QString mood MEMBER _mood NOTIFY changed)     // smiling or explaining
    Q_PROPERTY(int place MEMBER _place NOTIFY changed)       // of the hostess, from the left edge
    Q_PROPERTY(bool isAtRight MEMBER _isAtRight NOTIFY changed)
    Q_PROPERTY(bool isSmall MEMBER _isSmall NOTIFY changed)
    Q_PROPERTY(bool isSpeaking MEMBER _isSpeaking NOTIFY changed)
    Q_PROPERTY(bool isDark MEMBER _isDark NOTIFY changed)
    Q_PROPERTY(bool canLeave MEMBER _canLeave NOTIFY changed)
    Q_PROPERTY(QVariantList lit MEMBER _lit NOTIFY litChanged)    // rects
    Q_PROPERTY(QVariantList hand MEMBER _hand NOTIFY handChanged) // a point that it taps, or two to pull between

public:
    void Say(const QString& speech, HostessPosition position, HostessState state, const QString& answer);
    void BeSilent();
    void SetDark(bool isDark);
    void SetLit(QVariantList places);
    void SetHand(QVariantList points);
    void AllowToLeave();
    bool MayLeave() const { return _canLeave; }
    int Answers() const { return _answers; } // so far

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
