#pragma once

#include "game/messages/CurrencyUpdate.h"
#include "game/messages/Rooms.h"
#include "game/messages/User.h"

// Where the server holds the player at login.
NAMED_ENUM(UserLocation, Main, Table, Express, Tournament, FortuneTeller)

struct LoginRequest {
    static constexpr int32_t Code = 1000;

    QString Name;
    int64_t UserId = 0;
    std::vector<int64_t> Roster;   // friends at the social network
    std::optional<QString> Secret; // the client has none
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

struct BonusChestWait {
    int64_t Reward = 0;
    int32_t RemainingTime = 0;

    FIELDS(Reward, RemainingTime)
};

// The time bonus. With a wait, its time runs first and the chest follows.
struct BonusChestStatus {
    int64_t Reward = 0;
    int32_t RemainingTime = 0;
    QString State;
    std::optional<::BonusChestWait> BonusChestWait;

    FIELDS(Reward, RemainingTime, State, BonusChestWait)
};

struct UserLegalText {
    QString Title;
    QString Message;
    QString Button;
    QString FooterMessage;
    QString TosButton;
    QString PpButton;

    FIELDS(Title, Message, Button, FooterMessage, TosButton, PpButton)
};

NAMED_ENUM(LegalStatus, Optional, Mandatory, None)

struct UserLegal {
    QString Type;
    QString TosLinkObsolete;
    QString PpLinkObsolete;
    QString HelpLink;
    std::optional<UserLegalText> Text;
    bool TosUpdated = false;
    bool PpUpdated = false;

    ::LegalStatus LegalStatus() const {
        return Type == "MANDATORY"  ? ::LegalStatus::Mandatory
               : Type == "OPTIONAL" ? ::LegalStatus::Optional
                                    : ::LegalStatus::None;
    }

    FIELDS(Type, TosLinkObsolete, PpLinkObsolete, HelpLink, Text, TosUpdated, PpUpdated)
};

// Pages of the maker's public site, in the player's language.
struct LegalLinks {
    static QString Tos(const QString& site);
    static QString Pp(const QString& site);
};

struct TimeInfo {
    int64_t RemainingTimeToEnd = 0;
    int64_t RemainingTimeToNextEvent = 0;
    int64_t NextEventDuration = 0;

    FIELDS(RemainingTimeToEnd, RemainingTimeToNextEvent, NextEventDuration)
};

// A time at which a Risky mode is open.
struct RiskyEvent {
    ::TimeInfo TimeInfo;
    bool Team = false;
    bool Inc = false;
    int32_t CurrentId = 0;
    int32_t NextId = 0;

    FIELDS(TimeInfo, Team, Inc, CurrentId, NextId)
};

struct TournamentTimelyRoom {
    int64_t RoomId = 0;
    ::TimeInfo TimeInfo;
    int64_t MaxChipsAward = 0;

    FIELDS(RoomId, TimeInfo, MaxChipsAward)
};

struct TournamentEvent {
    std::vector<TournamentTimelyRoom> Rooms;

    FIELDS(Rooms)
};

struct LiveEvents {
    std::vector<::RiskyEvent> RiskyEvent;
    ::TournamentEvent TournamentEvent;
    std::vector<::RiskyEvent> Vorid51Event;

    FIELDS(RiskyEvent, TournamentEvent, Vorid51Event)
};

// The levels from which the modes are open.
struct RiskyInfo {
    int32_t LevelRestriction = 0;
    int32_t LevelRestrictionVorid51 = 0;

    FIELDS(LevelRestriction, LevelRestrictionVorid51)
};

// A name and picture that this player has given another one.
struct UserProfilePreferences {
    int64_t Uid = 0;
    QString Nickname;
    int32_t AvatarId = 0;

    bool HasNickname() const { return !Nickname.isEmpty(); }

    FIELDS(Uid, Nickname, AvatarId)
};

struct LoginResponse : GameResponse {
    static constexpr int32_t Code = 1000;

    ::User User;
    ::UserConfig UserConfig;
    std::optional<::BonusChestStatus> BonusChestStatus;
    std::vector<std::optional<int32_t>> Achievements;
    int32_t TotalUsers = 0;
    ::UserLegal UserLegal;
    ::TableFilter TableFilter;
    std::vector<Room> Rooms;
    ::WatchAndPlayRoom WatchAndPlayRoom;
    ::LiveEvents LiveEvents;
    ::TableJoinRestriction TableJoinRestriction;
    std::vector<MenuItem> MenuItems;
    UserLocation Location{};
    std::vector<::TournamentJoinRestriction> TournamentJoinRestriction;
    ::RiskyInfo RiskyInfo;
    std::vector<int64_t> BlockedFriends;
    std::vector<::UserProfilePreferences> UserProfilePreferences;

    FIELDS_AFTER(GameResponse, User, UserConfig, BonusChestStatus, Achievements, TotalUsers, UserLegal, TableFilter,
                 Rooms, WatchAndPlayRoom, LiveEvents, TableJoinRestriction, MenuItems, Location,
                 TournamentJoinRestriction, RiskyInfo, BlockedFriends, UserProfilePreferences)
};

// A time-limited feature of a player.
struct GameFeature {
    QString Name;
    int64_t RemainingTime = 0; // seconds
    QDateTime InitialDate = QDateTime::currentDateTime();

    QDateTime RemainingDateTime() const { return InitialDate.addSecs(WithinACentury(RemainingTime)); }
    bool HasFeatureExpired() const { return RemainingDateTime() <= QDateTime::currentDateTime(); }

    FIELDS(Name, RemainingTime)
};

// A player's balances and level after a change. The client never asks for it.
struct UserInfoUpdateResponse : GameResponse {
    static constexpr int32_t Code = 1020;

    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int32_t Tickets = 0;
    int32_t Status = 0;
    int32_t Level = 0;
    QString LevelGroup;
    int64_t Exp = 0; // per cent of the level
    int64_t UserBoughtChips = 0;
    int64_t levelReward = 0; // below 1 without a new level
    std::vector<GameFeature> GameFeatures;
    int64_t LevelExperience = 0;
    int64_t RequiredExperienceForNextLevel = 0;
    int64_t NextLevelPrize = 0;
    int64_t VipPoints = 0;
    std::vector<CurrencyUpdate> CurrencyUpdates;
    int64_t SilverKeys = 0;
    int64_t GoldKeys = 0;

    FIELDS_AFTER(GameResponse, UserId, Name, Chips, Tickets, Status, Level, LevelGroup, Exp, UserBoughtChips,
                 levelReward, GameFeatures, LevelExperience, RequiredExperienceForNextLevel, NextLevelPrize, VipPoints,
                 CurrencyUpdates, SilverKeys, GoldKeys)
};

// Refuses a login.
struct BanResponse : GameResponse {
    static constexpr int32_t Code = 1984;

    int32_t Type = 0;
    QString Message;

    FIELDS_AFTER(GameResponse, Type, Message)
};

struct AcceptLegalRequest {
    static constexpr int32_t Code = 9000;

    bool UpdateTos = false;
    bool UpdatePp = false;
    QString From;

    FIELDS(UpdateTos, UpdatePp, From)
};

struct AcceptLegalResponse : GameResponse {
    static constexpr int32_t Code = 9000;

    FIELDS_AFTER(GameResponse)
};
