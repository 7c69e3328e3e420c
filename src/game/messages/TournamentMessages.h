#pragma once

#include "game/messages/GameMessages.h"
#include "game/messages/LoginMessages.h"
#include "game/messages/ProfileMessages.h"
#include "game/messages/TournamentRecords.h"

NAMED_ENUM(TournamentJoinRoomFeeType, Ticket, SilverKey, GoldKey)

// No answer: the winner of the bid stands in the game's start.
struct TournamentBidRequest {
    static constexpr int32_t Code = 4020;

    int32_t Ticket = 0;

    FIELDS(Ticket)
};

struct TournamentEnterRequest {
    static constexpr int32_t Code = 6000;

    QString Name;
    int64_t UserId = 0;
    std::vector<int64_t> Roster;
    std::optional<QString> Secret;
    QString Hash;
    QString DeviceId;
    int32_t DeviceType = 0;
    QString Version;
    QString VersionNumber;
    QString Locale;

    FIELDS(Name, UserId, Roster, Secret, Hash, DeviceId, DeviceType, Version, VersionNumber, Locale)
};

struct TournamentEnterResponse : GameResponse {
    static constexpr int32_t Code = 6000;

    TournamentUser User;
    std::vector<TournamentRoom> Rooms;
    std::optional<int32_t> TotalUsers;
    std::optional<::UserLegal> UserLegal;
    std::vector<::UserProfilePreferences> UserProfilePreferences;

    FIELDS_AFTER(GameResponse, User, Rooms, TotalUsers, UserLegal, UserProfilePreferences)
};

struct TournamentJoinRoomRequest {
    static constexpr int32_t Code = 6001;

    int64_t RoomId = 0;
    TournamentJoinRoomFeeType FeeType{};

    FIELDS(RoomId, FeeType)
};

struct TournamentJoinRoomResponse : GameResponse {
    static constexpr int32_t Code = 6001;

    int64_t RoomId = 0;
    int32_t MinLevel = 0;
    int32_t MinPurchasing = 0;
    std::vector<int32_t> BidToBeFirst;
    std::vector<TournamentRoomAward> RoomAwards;
    std::optional<::TournamentDetail> TournamentDetail;

    FIELDS_AFTER(GameResponse, RoomId, MinLevel, MinPurchasing, BidToBeFirst, RoomAwards, TournamentDetail)
};

struct TournamentExitRequest {
    static constexpr int32_t Code = 6010;

    QString Name;
    int64_t UserId = 0;
    std::vector<int64_t> Roster;
    std::optional<QString> Secret;
    QString Hash;
    QString DeviceId;
    int32_t DeviceType = 0;
    QString Version;
    int32_t OsVersion = 0;
    QString VersionNumber;
    QString Locale;
    QString ConnectionType;

    FIELDS(Name, UserId, Roster, Secret, Hash, DeviceId, DeviceType, Version, OsVersion, VersionNumber, Locale,
           ConnectionType)
};

struct TournamentExitResponse : GameResponse {
    static constexpr int32_t Code = 6010;

    FIELDS_AFTER(GameResponse)
};

struct TournamentEmojiRequest {
    static constexpr int32_t Code = 6011;

    int32_t EmojiId = 0;

    FIELDS(EmojiId)
};

struct TournamentEmojiResponse : GameResponse {
    static constexpr int32_t Code = 6011;

    int64_t fromUserId = 0;
    int32_t EmojiId = 0;

    FIELDS_AFTER(GameResponse, fromUserId, EmojiId)
};

struct TournamentClaimRequest {
    static constexpr int32_t Code = 6020;

    FIELDS()
};

struct TournamentClaimResponse : GameResponse {
    static constexpr int32_t Code = 6020;

    FIELDS_AFTER(GameResponse)
};

struct TournamentGameData {
    int64_t TableId = 0;
    bool IsHelpGame = false;
    bool IsIncrementGame = false;
    bool IsTeamGame = false;
    int32_t MaxRound = 0;
    int32_t Round = 0;

    FIELDS(TableId, IsHelpGame, IsIncrementGame, IsTeamGame, MaxRound, Round)
};

struct TournamentJoinTableRequest {
    static constexpr int32_t Code = 6021;

    int64_t TableId = 0;
    int32_t Position = 0;

    FIELDS(TableId, Position)
};

// Answers the play-now request.
struct TournamentJoinTableResponse : GameResponse {
    static constexpr int32_t Code = 6021;

    TournamentGameData GameData;
    std::vector<TournamentPlayer> Players;
    int32_t ExtraWaitTime = 0;
    int64_t TableId = 0;
    int32_t WinCount = 0;
    int32_t LossCount = 0;
    int32_t gameStartDuration = 0;

    FIELDS_AFTER(GameResponse, GameData, Players, ExtraWaitTime, TableId, WinCount, LossCount, gameStartDuration)
};

struct TournamentUnlockEmojiRequest {
    static constexpr int32_t Code = 6025;

    FIELDS()
};

struct TournamentRetryRequest {
    static constexpr int32_t Code = 6026;

    FIELDS()
};

struct TournamentRetryResponse : GameResponse {
    static constexpr int32_t Code = 6026;

    int32_t RetryCount = 0;
    int32_t TotalRetryCount = 0;

    FIELDS_AFTER(GameResponse, RetryCount, TotalRetryCount)
};

struct TournamentRetryPassedRequest {
    static constexpr int32_t Code = 6027;

    FIELDS()
};

// For tests only: names the winner, or nobody for a draw.
struct TournamentCheatWinnerRequest {
    static constexpr int32_t Code = 6030;

    bool Player1Win = false;
    bool Player2Win = false;
    bool Player3Win = false;
    bool Player4Win = false;

    FIELDS(Player1Win, Player2Win, Player3Win, Player4Win)
};

struct TournamentFillTableRequest {
    static constexpr int32_t Code = 6040;

    FIELDS()
};

struct TournamentResetRequest {
    static constexpr int32_t Code = 6070;

    FIELDS()
};

struct TournamentResetResponse : GameResponse {
    static constexpr int32_t Code = 6070;

    FIELDS_AFTER(GameResponse)
};

struct TournamentUserProfile {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int32_t Status = 0;
    int32_t Level = 0;
    std::optional<int32_t> UserType;
    int64_t LastSeen = 0;
    int64_t LastSeenInSeconds = 0;
    std::optional<TournamentInfo> Tournament;
    int64_t CreateDate = 0;
    int32_t GameCount = 0;
    int32_t WinCount = 0;
    int32_t RiskyGameCount = 0;
    int32_t RiskyWinCount = 0;

    FIELDS(UserId, Name, Chips, Tickets, Status, Level, UserType, LastSeen, LastSeenInSeconds, Tournament, CreateDate,
           GameCount, WinCount, RiskyGameCount, RiskyWinCount)
};

struct TournamentFetchUserInfoRequest {
    static constexpr int32_t Code = 6100;

    int64_t UserId = 0;

    FIELDS(UserId)
};

struct TournamentFetchUserInfoResponse : GameResponse {
    static constexpr int32_t Code = 6100;

    TournamentUserProfile User;
    UserAchievement Achievement;

    FIELDS_AFTER(GameResponse, User, Achievement)
};

struct TournamentPlayerJoinTable : GameResponse {
    static constexpr int32_t Code = 6109;

    int32_t Position = 0;

    FIELDS_AFTER(GameResponse, Position)
};

struct TournamentGameResultPlayer {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    TournamentDetail TournamentInfo;
    int32_t Level = 0;
    bool IsWinner = false;
    int32_t WinCount = 0;
    int32_t LossCount = 0;
    int32_t Score = 0;
    int32_t WonExperience = 0;

    FIELDS(UserId, Name, Chips, TournamentInfo, Level, IsWinner, WinCount, LossCount, Score, WonExperience)
};

struct TournamentGameResultResponse : GameResponse {
    static constexpr int32_t Code = 6117;

    int32_t GameBreakTime = 0;
    std::vector<TournamentGameResultPlayer> Players;

    FIELDS_AFTER(GameResponse, GameBreakTime, Players)
};

struct TournamentUserInfoUpdateResponse : GameResponse {
    static constexpr int32_t Code = 6120;

    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int32_t UserType = 0;
    std::optional<::TournamentDetail> TournamentDetail;
    int32_t Level = 0;
    int64_t LevelReward = 0;
    int64_t Exp = 0;
    int64_t LevelExperience = 0;
    int64_t RequiredExperienceForNextLevel = 0;
    int64_t NextLevelPrize = 0;
    std::vector<CurrencyUpdate> CurrencyUpdates;
    int64_t SilverKeys = 0;
    int64_t GoldKeys = 0;

    FIELDS_AFTER(GameResponse, UserId, Name, Chips, UserType, TournamentDetail, Level, LevelReward, Exp,
                 LevelExperience, RequiredExperienceForNextLevel, NextLevelPrize, CurrencyUpdates, SilverKeys, GoldKeys)
};

// As at other tables, but without a multiplier.
struct TournamentGameStartResponse : GameStart {
    static constexpr int32_t Code = 6140;

    std::optional<GameStartBid> FirstPlayer;
    int32_t TurnCount = 0;

    FIELDS_AFTER(GameStart, FirstPlayer, TurnCount)
};

struct TournamentMaintenanceResponse : GameResponse {
    static constexpr int32_t Code = 6983;

    QString Message;
    int64_t RestartTime = 0;

    FIELDS_AFTER(GameResponse, Message, RestartTime)
};
