#pragma once

#include "game/messages/GameMessage.h"
#include "sdk/core/NamedEnum.h"
#include <vector>

// The kinds of tables, as the client counts them.
NAMED_ENUM(GameType, Basic = 0, Tournament = 2, Risky = 3, Social = 4, Voice = 5, Vorid51 = 6)

// The kinds of tables, as the server counts them.
NAMED_ENUM(ServerGameType, Default = 1, Risky, WatchAndPlay, Tournament, Social, Vorid51, None = 100)

// Watch-and-play is the basic game at a table of its own.
constexpr bool IsDefaultGame(ServerGameType type) {
    return type == ServerGameType::Default || type == ServerGameType::WatchAndPlay;
}

NAMED_ENUM(PlayerPlatform, Web, Android, Iphone, Ipad, WebGl, Unknown)

// The most games that a player has won in one run in a tournament room.
struct MaxWinCounts {
    int64_t roomId = 0;
    int32_t winCount = 0;

    FIELDS(roomId, winCount)
};

struct TournamentInfo {
    std::vector<::MaxWinCounts> MaxWinCounts;
    std::optional<int32_t> CupType; // the room times 100, and 1 for bronze, 2 for silver, 3 for gold
    int32_t ActiveRoomId = 0;
    int32_t CurrentStep = 0; // wins in the running tournament

    FIELDS(MaxWinCounts, CupType, ActiveRoomId, CurrentStep)
};

// A player in a seat, or a spectator.
struct Player {
    int32_t Position = 0; // negative for a spectator
    int32_t Gift = 0;
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int32_t Level = 0;
    QString LevelGroup;
    int64_t Experience = 0;
    std::optional<PlayerPlatform> UserType;
    int32_t Status = 0; // 3 for an administrator
    std::optional<::TournamentInfo> TournamentInfo;
    int32_t FrameId = 0;
    bool IsMicrophoneMuted = false;
    int64_t Xid = 0;
    bool IsOwner = false;

    PlayerPlatform Platform() const { return UserType.value_or(PlayerPlatform::Unknown); }
    bool IsAIPlayer() const;
    bool IsGuestUser() const { return UserId.toLongLong() < 1; }
    bool IsFacebookUser() const { return UserId.toLongLong() > 0; }
    bool IsSpectator() const { return Position < 0; }
    bool IsAdmin() const { return Status == 3; }

    FIELDS(Position, Gift, UserId, Name, Chips, Tickets, Level, LevelGroup, Experience, UserType, Status,
           TournamentInfo, FrameId, IsMicrophoneMuted, Xid, IsOwner)
};

// Who sits at a table, and who only watches; both in the order in which the server names them.
std::vector<Player> TablePlayers(const std::vector<Player>& players);
std::vector<Player> SpectatorPlayers(const std::vector<Player>& players);

// The settings of a table.
struct GameData {
    int64_t TableId = 0;
    int64_t Bet = 0;
    bool IsHelpGame = false;
    bool IsIncrementGame = false; // the least score to open rises
    bool IsTeamGame = false;
    int32_t MaxRound = 0;
    int32_t Round = 0;
    bool VoiceChat = false;
    int32_t PlayerCount = 0;

    QStringList SettingTexts() const; // as popups list them

    FIELDS(TableId, Bet, IsHelpGame, IsIncrementGame, IsTeamGame, MaxRound, Round, VoiceChat, PlayerCount)
};

struct SeatPlayerInfo {
    std::optional<QString> UserId; // none for a free seat
    QString Name;
    bool IsOwner = false;

    bool IsFree() const { return !UserId; } // an empty text is somebody, too

    FIELDS(UserId, Name, IsOwner)
};

// A table as lobbies and invitations show it.
struct TableStatus {
    std::vector<SeatPlayerInfo> Users; // one for each seat
    int64_t Bet = 0;
    bool Help = false;
    bool Inc = false;
    bool Team = false;
    int32_t MaxRound = 0;
    int32_t Round = 0;
    int64_t TableId = 0;
    bool VoiceChat = false;

    static TableStatus Of(const GameData& table); // without its players

    int PlayersCount() const { return static_cast<int>(std::ranges::count(Users, false, &SeatPlayerInfo::IsFree)); }

    FIELDS(Users, Bet, Help, Inc, Team, MaxRound, Round, TableId, VoiceChat)
};
