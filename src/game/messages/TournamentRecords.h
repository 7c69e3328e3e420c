#pragma once

#include "game/messages/TableRecords.h"
#include "game/messages/User.h"
#include <QDateTime>

// What a tournament pays for a number of wins.
struct TournamentRoomAward {
    int64_t WinCount = 0;
    int64_t Award = 0;

    FIELDS(WinCount, Award)
};

// How far a player has come in a tournament room.
struct TournamentDetail {
    int64_t RoomId = 0;
    int32_t TournamentCount = 0;
    std::optional<int64_t> StartDate;
    int32_t WinCount = 0;
    int32_t LossCount = 0;
    int64_t BoughtMoney = 0;
    int64_t SpentMoney = 0;
    int64_t BalanceMoney = 0; // tickets
    int32_t CupType = 0;
    int32_t RetryCount = 0; // at this stage
    int32_t TotalRetryCount = 0;
    bool HelpersAvailable = false;
    bool SmileyAvailable = false;
    std::vector<::MaxWinCounts> MaxWinCounts;
    std::vector<TournamentRoomAward> RoomAwards;
    bool Expired = false;
    bool RetryPassed = false; // the retry was offered and declined

    FIELDS(RoomId, TournamentCount, StartDate, WinCount, LossCount, BoughtMoney, SpentMoney, BalanceMoney, CupType,
           RetryCount, TotalRetryCount, HelpersAvailable, SmileyAvailable, MaxWinCounts, RoomAwards, Expired,
           RetryPassed)
};

struct TournamentPlayer {
    int32_t Position = 0;
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    std::optional<int32_t> UserType;
    int32_t Level = 0;
    ::TournamentDetail TournamentDetail;
    int32_t FrameId = 0;

    FIELDS(Position, UserId, Name, Chips, UserType, Level, TournamentDetail, FrameId)
};

// The price of the first, second … retry at a stage.
struct RetryFee {
    int32_t Level = 0;
    std::vector<int32_t> Tries;

    FIELDS(Level, Tries)
};

// When a room is open. The times count from the moment at which the record was read.
struct TournamentRoomTimeInfo {
    int64_t RemainingTimeToEnd = 0;
    int64_t RemainingTimeToNextEvent = 0;
    int64_t NextEventDuration = 0;

    QDateTime InitialDate = QDateTime::currentDateTime();

    FIELDS(RemainingTimeToEnd, RemainingTimeToNextEvent, NextEventDuration)
};

struct TournamentRoom {
    int64_t RoomId = 0;
    bool IsActive = false;
    QString Name;
    int32_t Priority = 0;
    int32_t Users = 0;
    int64_t MinMoney = 0; // tickets to enter
    int64_t MinAward = 0;
    int64_t MaxAward = 0;
    std::vector<int64_t> CupAwards;
    int32_t CupExpireDays = 0;
    int32_t LevelCount = 0; // wins of a whole run
    int32_t MaxLossCount = 0;
    int32_t MaxRetryCount = 0; // below 1 for any number
    int32_t MaxRound = 0;
    bool Team = false;
    bool Incremental = false;
    int32_t AvailableHelpersFee = 0;
    int32_t AvailableSmileyFee = 0;
    bool IsRetryAvailable = false;
    std::vector<RetryFee> RetryFees;
    std::vector<int32_t> BidToBeFirst;
    bool TimelyRoom = false;
    std::optional<TournamentRoomTimeInfo> RoomTimeInfo;

    FIELDS(RoomId, IsActive, Name, Priority, Users, MinMoney, MinAward, MaxAward, CupAwards, CupExpireDays, LevelCount,
           MaxLossCount, MaxRetryCount, MaxRound, Team, Incremental, AvailableHelpersFee, AvailableSmileyFee,
           IsRetryAvailable, RetryFees, BidToBeFirst, TimelyRoom, RoomTimeInfo)
};

struct TournamentUser {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int32_t UserType = 0;
    int64_t LastSeenInSeconds = 0;
    int32_t Level = 0;
    std::optional<::TournamentDetail> TournamentDetail;
    ::UserProfileFramePreferences UserProfileFramePreferences;
    int64_t Xid = 0;
    int64_t LevelExperienceProgress = 0;
    int64_t LevelExperience = 0;
    int64_t RequiredExperienceForNextLevel = 0;
    int64_t NextLevelPrize = 0;
    int64_t SilverKeys = 0;
    int64_t GoldKeys = 0;

    FIELDS(UserId, Name, Chips, UserType, LastSeenInSeconds, Level, TournamentDetail, UserProfileFramePreferences, Xid,
           LevelExperienceProgress, LevelExperience, RequiredExperienceForNextLevel, NextLevelPrize, SilverKeys,
           GoldKeys)
};
