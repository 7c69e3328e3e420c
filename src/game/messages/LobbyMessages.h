#pragma once

#include "game/messages/Rooms.h"
#include "game/messages/TableRecords.h"

struct JoinRoomRequest {
    static constexpr int32_t Code = 1001;

    int64_t RoomId = 0;

    FIELDS(RoomId)
};

struct JoinRoomResponse : GameResponse {
    static constexpr int32_t Code = 1001;

    int64_t RoomId = 0;
    ServerGameType GameTypeInt{};
    ::RoomTableFilter RoomTableFilter;

    FIELDS_AFTER(GameResponse, RoomId, GameTypeInt, RoomTableFilter)
};

struct LeaveRoomRequest {
    static constexpr int32_t Code = 1002;

    FIELDS()
};

struct LeaveRoomResponse : GameResponse {
    static constexpr int32_t Code = 1002;

    ServerGameType GameTypeInt{};

    FIELDS_AFTER(GameResponse, GameTypeInt)
};

struct RoomTablesUpdateRequest {
    static constexpr int32_t Code = 1005;

    FIELDS()
};

struct RoomTablesUpdateResponse : GameResponse {
    static constexpr int32_t Code = 1005;

    std::vector<TableStatus> TableStatusList;
    int32_t UserCount = 0;
    ServerGameType GameTypeInt{};

    FIELDS_AFTER(GameResponse, TableStatusList, UserCount, GameTypeInt)
};

// No answer: the lobby asks for its tables again.
struct ChangeTableFilterRequest {
    static constexpr int32_t Code = 1006;

    int32_t Bet = 0; // the place among the room's bet ranges
    ServerOption Inc{};
    ServerOption Help{};
    ServerOption Team{};
    ServerOption VoiceChat{};

    FIELDS(Bet, Inc, Help, Team, VoiceChat)
};

struct LobbyUpdateRequest {
    static constexpr int32_t Code = 1016;

    FIELDS()
};

struct RoomStatus {
    int64_t RoomId = 0;
    int32_t Users = 0;

    FIELDS(RoomId, Users)
};

struct MenuItemStatus {
    QString Id;
    int32_t Users = 0;

    FIELDS(Id, Users)
};

struct LobbyUpdateResponse : GameResponse {
    static constexpr int32_t Code = 1016;

    int32_t TotalUsers = 0;
    std::vector<RoomStatus> RoomStatusList;
    std::vector<MenuItemStatus> MenuUserCount;

    FIELDS_AFTER(GameResponse, TotalUsers, RoomStatusList, MenuUserCount)
};

struct PlayNowRequest {
    static constexpr int32_t Code = 1022;

    FIELDS()
};

struct PlayNowResponse : GameResponse {
    static constexpr int32_t Code = 1022;

    FIELDS_AFTER(GameResponse)
};

struct PlayersInRoomsRequest {
    static constexpr int32_t Code = 1034;

    int32_t Length = 0;
    int32_t StartIndex = 0;

    FIELDS(Length, StartIndex)
};

// A player in a list.
struct UserMeta {
    QString UserId;
    int64_t Level = 0;
    QString Name;
    int64_t Chips = 0;
    int64_t Xid = 0;

    FIELDS(UserId, Level, Name, Chips, Xid)
};

struct PlayersInRoomResponse : GameResponse {
    static constexpr int32_t Code = 1034;

    std::vector<UserMeta> UserMetas;
    int32_t StartIndex = 0;
    int32_t TotalCount = 0;
    int32_t Count = 0;

    FIELDS_AFTER(GameResponse, UserMetas, StartIndex, TotalCount, Count)
};

struct RoomInfoUpdateResponse : GameResponse {
    static constexpr int32_t Code = 1035;

    std::vector<Room> Rooms;

    FIELDS_AFTER(GameResponse, Rooms)
};

struct FetchTableInfoListRequest {
    static constexpr int32_t Code = 2013;

    std::vector<int64_t> TableIds;

    FIELDS(TableIds)
};

struct FetchTableInfoListResponse : GameResponse {
    static constexpr int32_t Code = 2013;

    std::vector<TableStatus> TableStatusList;

    FIELDS_AFTER(GameResponse, TableStatusList)
};

// Tells a test server to fill up the account.
struct FillUserRequest {
    static constexpr int32_t Code = 7020;

    FIELDS()
};
