#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/Client.h"

struct LeaderboardRow {
    int32_t Rank = 0;
    QString UserId;
    QString Name;
    QString Chips;
    bool IsOwn = false;

    FIELDS(Rank, UserId, Name, Chips, IsOwn)
};

NAMED_ENUM(LeaderBoardTab, TopPlayers, DailyTopPlayers, InRoomPlayers)

class LeaderboardView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* players READ Players CONSTANT)
    Q_PROPERTY(bool isThere MEMBER _isThere NOTIFY changed)
    Q_PROPERTY(bool hasRoom MEMBER _hasRoom NOTIFY changed)

public:
    QAbstractItemModel* Players() { return &_players; }
    void Show(std::vector<LeaderboardRow> players, bool hasRoom);

Q_SIGNALS:
    void changed();
    void tabChosen(int tab);
    void profilePressed(const QString& userId);

private:
    RecordList<LeaderboardRow> _players;
    bool _isThere = false;
    bool _hasRoom = false;
};

// The players with the most chips: of all time, of today, and in a lobby those who are there. Empty until the lists
// have come.
class LeaderboardPopup : public Popup<LeaderboardView> {
public:
    explicit LeaderboardPopup(Client& client) : _client(client) {}

    PanelName Panel() const override { return PanelName::LeaderboardView; }
    static PanelRow Row();

private:
    // A player under the real name: this player may have renamed others.
    struct Player {
        int32_t rank;
        QString userId;
        QString name;
        int64_t chips;
    };
    using Players = std::vector<Player>;

    void OnViewLoaded() override;
    Task<void> Fetch();
    Task<void> FetchRoom();
    void Choose(LeaderBoardTab tab);
    void ShowPlayers();

    Client& _client;
    LeaderBoardTab _tab = LeaderBoardTab::TopPlayers;
    std::map<LeaderBoardTab, Players> _lists;
};
