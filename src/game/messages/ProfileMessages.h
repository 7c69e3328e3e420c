#pragma once

#include "game/messages/LoginMessages.h"

struct UserAchievementProcess {
    int64_t Count = 0;
    int32_t Id = 0;

    FIELDS(Count, Id)
};

struct UserAchievement {
    std::vector<int32_t> Done;
    std::vector<UserAchievementProcess> OnGoing;

    FIELDS(Done, OnGoing)
};

struct UserProfile {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int32_t Status = 0;
    int32_t Level = 0;
    int64_t UserBoughtChips = 0;
    QString LevelGroup;
    int64_t Exp = 0;
    std::optional<int32_t> UserType;
    int64_t LastSeen = 0;
    int64_t LastSeenInSeconds = 0;
    std::optional<TournamentInfo> Tournament;
    int64_t CreateDate = 0;
    int32_t GameCount = 0;
    int32_t WinCount = 0;
    int32_t RiskyGameCount = 0;
    int32_t RiskyWinCount = 0;
    int64_t Xid = 0;
    int32_t Vorid51GameCount = 0;
    int32_t Vorid51WinCount = 0;

    FIELDS(UserId, Name, Chips, Tickets, Status, Level, UserBoughtChips, LevelGroup, Exp, UserType, LastSeen,
           LastSeenInSeconds, Tournament, CreateDate, GameCount, WinCount, RiskyGameCount, RiskyWinCount, Xid,
           Vorid51GameCount, Vorid51WinCount)
};

struct FetchUserInfoRequest {
    static constexpr int32_t Code = 1100;

    int64_t UserId = 0;

    FIELDS(UserId)
};

struct FetchUserInfoResponse : GameResponse {
    static constexpr int32_t Code = 1100;

    UserProfile User;
    UserAchievement Achievement;

    FIELDS_AFTER(GameResponse, User, Achievement)
};

// No answer. `UserConfig` holds the same settings in another order.
struct UserSettingsRequest {
    static constexpr int32_t Code = 1101;

    bool InviteFriend = false;
    bool InviteGame = false;
    bool Sound = false;
    int32_t Incremental = 0;
    int32_t Team = 0;
    int32_t Help = 0;
    int32_t MaxRound = 0;
    bool Chat = false;
    bool Vibration = false;
    bool Music = false;

    FIELDS(InviteFriend, InviteGame, Sound, Incremental, Team, Help, MaxRound, Chat, Vibration, Music)
};

struct ChangeProfileFrameRequest {
    static constexpr int32_t Code = 1103;

    int64_t FrameId = 0;

    FIELDS(FrameId)
};

struct ChangeProfileFrameResponse : GameResponse {
    static constexpr int32_t Code = 1103;

    FIELDS_AFTER(GameResponse)
};

struct ProfileFrameEarnedResponse : GameResponse {
    static constexpr int32_t Code = 1104;

    ::UserProfileFramePreferences UserProfileFramePreferences;
    QString Source;
    int32_t EarnedFrameId = 0;

    FIELDS_AFTER(GameResponse, UserProfileFramePreferences, Source, EarnedFrameId)
};

struct PlayerProfileFrameChangedResponse : GameResponse {
    static constexpr int32_t Code = 1105;

    int64_t UserId = 0;
    int32_t FrameId = 0;

    FIELDS_AFTER(GameResponse, UserId, FrameId)
};

struct MobileMessageButton {
    QString Text;
    QString Link;

    static constexpr bool IsNeverNil = true;

    FIELDS(Text, Link)
};

struct MobileMessageMessage {
    QString Text;
    std::vector<MobileMessageButton> Buttons;

    static constexpr bool IsNeverNil = true;

    FIELDS(Text, Buttons)
};

struct MobileMessageResponse : GameResponse {
    static constexpr int32_t Code = 1985;

    MobileMessageMessage Message;

    FIELDS_AFTER(GameResponse, Message)
};

// No answer: tells the id of a report that was sent.
struct AutoFeedbackRequest {
    static constexpr int32_t Code = 1990;

    QString UniqueId;

    FIELDS(UniqueId)
};

// The server asks for a report.
struct AutoFeedbackResponse : GameResponse {
    static constexpr int32_t Code = 1991;

    QString UniqueId;
    bool ScreenshotRequested = false;

    FIELDS_AFTER(GameResponse, UniqueId, ScreenshotRequested)
};

struct ChangeProfileNameRequest {
    static constexpr int32_t Code = 3017;

    int64_t FriendId = 0;
    QString Nickname;

    FIELDS(FriendId, Nickname)
};

struct ChangeProfileNameResponse : GameResponse {
    static constexpr int32_t Code = 3017;

    FIELDS_AFTER(GameResponse)
};

struct ChangeProfileAvatarRequest {
    static constexpr int32_t Code = 3018;

    int64_t FriendId = 0;
    int32_t AvatarId = 0;

    FIELDS(FriendId, AvatarId)
};

struct ChangeProfileAvatarResponse : GameResponse {
    static constexpr int32_t Code = 3018;

    FIELDS_AFTER(GameResponse)
};

struct ClaimTimeBonusRequest {
    static constexpr int32_t Code = 6969;

    FIELDS()
};

struct ClaimTimeBonusResponse : GameResponse {
    static constexpr int32_t Code = 6969;

    bool Result = false;
    int32_t AddedChips = 0;
    std::optional<BonusChestStatus> NextBonusChestStatus;

    FIELDS_AFTER(GameResponse, Result, AddedChips, NextBonusChestStatus)
};

// No answer. For administrators.
struct AdminChangeUserStatusRequest {
    static constexpr int32_t Code = 7001;

    int64_t UserId = 0;
    int32_t Status = 0;
    int32_t Reason = 0;
    int64_t SuspendTill = 0;

    FIELDS(UserId, Status, Reason, SuspendTill)
};

struct CompletedAchievementResponse : GameResponse {
    static constexpr int32_t Code = 7777;

    int32_t Id = 0;

    FIELDS_AFTER(GameResponse, Id)
};
