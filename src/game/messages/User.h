#pragma once

#include "game/messages/TableRecords.h"

struct UserProfileFramePreferences {
    int32_t SelectedFrameId = 0;
    std::vector<int32_t> AvailableFrameIds;

    FIELDS(SelectedFrameId, AvailableFrameIds)
};

// The player's settings as login tells them. `UserSettingsRequest` sends them in another order.
struct UserConfig {
    bool InviteFriend = false;
    bool InviteGame = false;
    int32_t Help = 0;
    int32_t Incremental = 0;
    int32_t MaxRound = 0;
    bool Sound = false;
    int32_t Team = 0;
    bool Chat = false;
    bool Vibration = false;
    bool Music = false;

    FIELDS(InviteFriend, InviteGame, Help, Incremental, MaxRound, Sound, Team, Chat, Vibration, Music)
};

// A player's own record as the server keeps it.
struct User {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int32_t Status = 0; // 3 for an administrator
    int32_t Level = 0;
    int64_t UserBoughtChips = 0;
    QString LevelGroup;
    int64_t ExpPercentage = 0;
    int32_t UserType = 0;
    int64_t LastSeen = 0;
    int64_t LastSeenInSeconds = 0;
    std::optional<TournamentInfo> Tournament;
    int64_t BoughtTickets = 0;
    ::UserProfileFramePreferences UserProfileFramePreferences;
    int64_t Xid = 0;
    int64_t LevelExperience = 0;
    int64_t RequiredExperienceForNextLevel = 0;
    int64_t NextLevelPrize = 0;
    int64_t SilverKeys = 0;
    int64_t GoldKeys = 0;

    static constexpr int32_t MaxLevel = 999;

    FIELDS(UserId, Name, Chips, Tickets, Status, Level, UserBoughtChips, LevelGroup, ExpPercentage, UserType, LastSeen,
           LastSeenInSeconds, Tournament, BoughtTickets, UserProfileFramePreferences, Xid, LevelExperience,
           RequiredExperienceForNextLevel, NextLevelPrize, SilverKeys, GoldKeys)
};
