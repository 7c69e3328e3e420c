#pragma once

#include "game/messages/LobbyMessages.h"
#include "game/messages/LoginMessages.h"

struct BasicRoomLocationDetail {
    int64_t RoomId = 0;
    QString RoomName;

    FIELDS(RoomId, RoomName)
};

struct RiskyRoomLocationDetail {
    int64_t RoomId = 0;
    QString RoomName;

    FIELDS(RoomId, RoomName)
};

struct TournamentRoomLocationDetail {
    int64_t RoomId = 0;
    QString RoomName;
    bool Team = false;
    bool Inc = false;

    FIELDS(RoomId, RoomName, Team, Inc)
};

struct WatchAndPlayDetail {
    int64_t RoomId = 0;
    QString RoomName;

    FIELDS(RoomId, RoomName)
};

NAMED_ENUM(FriendRoomLocation, BasicRoom, RiskyRoom, TournamentRoom, WatchAndPlay, SocialRoom, Vorid51Room, ExpressRoom)

// Where another player is. Only the detail of that kind of room is there.
struct UserLocationDetail {
    FriendRoomLocation RoomLocation = FriendRoomLocation::BasicRoom;
    std::optional<::BasicRoomLocationDetail> BasicRoomLocationDetail;
    std::optional<::RiskyRoomLocationDetail> RiskyRoomLocationDetail;
    std::optional<::TournamentRoomLocationDetail> TournamentRoomLocationDetail;
    std::optional<::WatchAndPlayDetail> WatchAndPlayDetail;

    FIELDS(RoomLocation, BasicRoomLocationDetail, RiskyRoomLocationDetail, TournamentRoomLocationDetail,
           WatchAndPlayDetail)
};

struct FriendTableInfoDetail {
    int64_t TableId = 0;
    bool VoiceChat = false;
    int64_t RoomId = 0;

    FIELDS(TableId, VoiceChat, RoomId)
};

struct Friend {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    bool Ftype = false; // a friend at the social network
    bool IsInTable = false;
    bool IsOnline = false;
    int64_t LastSeen = 0;
    int64_t LastSeenInSeconds = 0; // how long ago
    int64_t Level = 0;
    std::optional<::UserLocationDetail> UserLocationDetail;
    std::vector<GameFeature> GameFeatures;
    int64_t Xid = 0;
    std::optional<::FriendTableInfoDetail> FriendTableInfoDetail;
    QDateTime InitialDate = QDateTime::currentDateTime();

    QDateTime LastSeenDateTime() const { return InitialDate.addSecs(-WithinACentury(LastSeenInSeconds)); }
    bool IsFacebookUser() const { return UserId.toLongLong() > 0; }
    bool operator==(const Friend& other) const { return UserId == other.UserId; } // the same player, maybe changed

    FIELDS(UserId, Name, Chips, Ftype, IsInTable, IsOnline, LastSeen, LastSeenInSeconds, Level, UserLocationDetail,
           GameFeatures, Xid, FriendTableInfoDetail)
};

struct FriendStatus {
    QString UserId;
    bool IsOnline = false;

    FIELDS(UserId, IsOnline)
};

struct InvitablePlayersRequest {
    static constexpr int32_t Code = 2004;

    FIELDS()
};

struct InvitablePlayersResponse : GameResponse {
    static constexpr int32_t Code = 2004;

    std::vector<UserMeta> UserMetas;

    FIELDS_AFTER(GameResponse, UserMetas)
};

struct InvitePlayerRequest {
    static constexpr int32_t Code = 2005;

    QString UserId;

    FIELDS(UserId)
};

// Another player invites this one to a table.
struct InvitationIncomingResponse : GameResponse {
    static constexpr int32_t Code = 2005;

    ::GameData GameData;
    std::vector<Player> Players;

    FIELDS_AFTER(GameResponse, GameData, Players)
};

struct SendGiftRequest {
    static constexpr int32_t Code = 2011;

    std::vector<QString> SendList;
    int32_t GiftId = 0;

    FIELDS(SendList, GiftId)
};

// A gift was given at the table, also by this player.
struct ReceiveGiftResponse : GameResponse {
    static constexpr int32_t Code = 2011;

    int32_t GiftId = 0;
    QString SenderId;
    std::vector<QString> ReceiverList;

    FIELDS_AFTER(GameResponse, GiftId, SenderId, ReceiverList)
};

struct JoinFriendRequest {
    static constexpr int32_t Code = 2012;

    QString UserId;

    FIELDS(UserId)
};

struct JoinFriendResponse : GameResponse {
    static constexpr int32_t Code = 2012;

    QString UserId;

    FIELDS_AFTER(GameResponse, UserId)
};

struct FriendLocationUpdateResponse : GameResponse {
    static constexpr int32_t Code = 2040;

    QString UserId;
    bool IsInLobby = false;
    bool IsInTable = false;
    std::optional<::UserLocationDetail> UserLocationDetail;
    std::optional<::FriendTableInfoDetail> FriendTableInfoDetail;

    FIELDS_AFTER(GameResponse, UserId, IsInLobby, IsInTable, UserLocationDetail, FriendTableInfoDetail)
};

struct FriendStatusUpdateResponse : GameResponse {
    static constexpr int32_t Code = 3005;

    int32_t OnlineFriendCount = 0;
    std::vector<FriendStatus> UpdatedFriendList;

    FIELDS_AFTER(GameResponse, OnlineFriendCount, UpdatedFriendList)
};

struct AddFriendRequest {
    static constexpr int32_t Code = 3006;

    int64_t UserId = 0;

    FIELDS(UserId)
};

// Another player asks for this one's friendship.
struct FriendRequestIncomingResponse : GameResponse {
    static constexpr int32_t Code = 3006;

    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int32_t Level = 0;
    int64_t Exp = 0;
    QString LevelGroup;
    int64_t LastSeen = 0;
    int64_t LastSeenInSeconds = 0;
    int64_t CreateDate = 0;
    int64_t Xid = 0;

    FIELDS_AFTER(GameResponse, UserId, Name, Chips, Tickets, Level, Exp, LevelGroup, LastSeen, LastSeenInSeconds,
                 CreateDate, Xid)
};

struct RemoveFriendRequest {
    static constexpr int32_t Code = 3007;

    QString UserId;

    FIELDS(UserId)
};

struct RemoveFriendResponse : GameResponse {
    static constexpr int32_t Code = 3007;

    QString UserId;

    FIELDS_AFTER(GameResponse, UserId)
};

// Answers a request for friendship.
struct AddFriendResponseRequest {
    static constexpr int32_t Code = 3008;

    bool IsAccepted = false;
    QString UserId;

    FIELDS(IsAccepted, UserId)
};

// How a request for friendship ended: 1 for accepted.
struct AddFriendResponse : GameResponse {
    static constexpr int32_t Code = 3008;

    int32_t Result = 0;
    std::optional<Friend> FriendUser;

    bool IsAccepted() const { return Result == 1; }

    FIELDS_AFTER(GameResponse, Result, FriendUser)
};

struct FriendListRequest {
    static constexpr int32_t Code = 3010;

    FIELDS()
};

struct FriendListResponse : GameResponse {
    static constexpr int32_t Code = 3010;

    std::vector<Friend> FriendList;
    int32_t SocialRoomsRefreshInterval = 0;

    FIELDS_AFTER(GameResponse, FriendList, SocialRoomsRefreshInterval)
};

struct OnlineFriendCountUpdateResponse : GameResponse {
    static constexpr int32_t Code = 3015;

    int32_t Count = 0;

    FIELDS_AFTER(GameResponse, Count)
};

struct BlockFriendRequest {
    static constexpr int32_t Code = 3016;

    int64_t UserId = 0;
    bool IsBlocked = false;

    FIELDS(UserId, IsBlocked)
};

struct BlockFriendResponse : GameResponse {
    static constexpr int32_t Code = 3016;

    FIELDS_AFTER(GameResponse)
};
