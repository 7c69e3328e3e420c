#pragma once

#include "engine/kit/RecordList.h"
#include "engine/kit/WheelView.h"
#include "engine/panels/PanelView.h"
#include "game/messages/Rooms.h"

// A room as a card of the lobby.
struct RiskyRoomRow {
    QString Name;
    QString Stake;
    QString Least; // the fewest chips that admit the player
    QString Most;  // the most; empty without a limit
    QStringList Settings;

    FIELDS(Name, Stake, Least, Most, Settings)
};

class RiskyLobbyView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(WheelView* wheel MEMBER _wheel REQUIRED)
    Q_PROPERTY(QString mode MEMBER _mode NOTIFY roomsChanged) // "risky" or "vorid51"
    Q_PROPERTY(QString title MEMBER _title NOTIFY roomsChanged)
    Q_PROPERTY(QAbstractItemModel* rooms READ Rooms CONSTANT)
    Q_PROPERTY(int roomCount READ RoomCount NOTIFY roomsChanged)
    Q_PROPERTY(bool hasLesson MEMBER _hasLesson NOTIFY roomsChanged)
    Q_PROPERTY(QString timeLeft MEMBER _timeLeft NOTIFY timeLeftChanged)
    Q_PROPERTY(int sought MEMBER _sought NOTIFY searchChanged) // index of the room in which a table is sought, or -1
    Q_PROPERTY(bool isAsking MEMBER _isAsking NOTIFY searchChanged)

public:
    QAbstractItemModel* Rooms() { return &_rooms; }
    int RoomCount() const { return _rooms.rowCount(); }
    void UpdateRooms(const QString& mode, const QString& title, const std::vector<RiskyRoom>& rooms);
    void SetLesson(bool hasLesson);
    void SetTimeLeft(const QString& time);
    void SetSearch(int room, bool isAsking); // `isAsking`: the server has not answered yet
    Task<void> TurnTo(int room, bool isAnimated = true) { return _wheel->BringToFront(room, isAnimated); }

Q_SIGNALS:
    void roomPressed(int room); // begins or ends a search there
    void rulesPressed();
    void lessonPressed();
    void idled(); // nobody has touched the screen for a long time
    void roomsChanged();
    void timeLeftChanged();
    void searchChanged();

private:
    WheelView* _wheel = nullptr;
    RecordList<RiskyRoomRow> _rooms;
    QString _mode;
    QString _title;
    bool _hasLesson = false;
    QString _timeLeft;
    int _sought = -1;
    bool _isAsking = false;
};
