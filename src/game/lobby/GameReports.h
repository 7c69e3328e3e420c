#pragma once

#include "game/lobby/RoomsManager.h"
#include "game/messages/TableMessages.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/AnalyticsEvent.h"
#include "game/table/GameResultData.h"

// Where a game was started from, and how it ended for the player. Reports carry the names as they stand.
NAMED_ENUM(game_start_location, join_invite, play_now_lobby, room_select, play_now_room, rematch, join_friend,
           create_table_room, create_table_lobby)
NAMED_ENUM(GameEndState, win, lose, leave, draw, not_active)

// Reports the games of basic tables and of those among friends:
//
//     client.reports.StartFrom(game_start_location::room_select);
class GameReports {
public:
    GameReports(const RoomsManager& rooms, const CurrentUser& user) : _rooms(rooms), _user(user) {}

    // Who is at the player's table now: both count among its people.
    void SetWatchers(int32_t count) { _watchers = count; }
    void SetPlayers(std::vector<Player> players) { _players = std::move(players); }

    void StartFrom(game_start_location location) { _location = location; }                   // the next game
    static QString SettingsUnit(int32_t rounds, bool isHelp, bool isIncrement, bool isTeam); // of a table

    // How a game has ended for a player. The result has no row for a player who has gone.
    static GameEndState EndOf(const GameResultData& result, const QString& userId, bool isTeamGame);
    static GameEndState EndOf(LeaveTableReason reason);

    // The player has a place at a table: what happens there is reported with it, also before its first game. Tables of
    // tournaments go by the name of their room.
    void OnTableJoined(GameType mode, const GameData& table, const QString& tournament = "");
    QString RoomPhylum() const; // the latest table, as reports name it

    // Of a game in which the player has a seat. One that goes on, after a round or a lost connection, is not reported
    // again.
    void OnGameStarted(GameType mode, const GameData& table, const std::vector<Player>& players, int64_t gameId,
                       bool isNew);
    void OnGameResulted(const GameResultData& result);
    void OnFriendRequestAnswered(int64_t senderXid, bool isAccepted) const;
    void OnTableLeft(LeaveTableReason reason); // in the middle of a game, or after it
    void OnWatchAndPlayLeft() const;           // after a game that was a reward

private:
    AnalyticsEvent EventOf(const char* counter, const QString& what) const;
    void ReportStart() const;
    void ReportEnd(GameEndState state, int64_t wonChips = 0);
    QString GameUnit() const;
    QString OwnerFlag() const;
    QString GameIdUnit() const;
    int32_t PeopleCount() const;

    const RoomsManager& _rooms;
    const CurrentUser& _user;
    game_start_location _location = game_start_location::play_now_lobby;
    GameType _mode = GameType::Basic;
    QString _tournament;
    GameData _table;
    std::vector<Player> _players;
    int32_t _watchers = 0;
    std::optional<int64_t> _gameId; // of the one that is played
};
