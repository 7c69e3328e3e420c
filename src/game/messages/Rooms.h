#pragma once

#include "game/messages/GameMessage.h"
#include "sdk/core/NamedEnum.h"
#include <vector>

class MessagePackReader;
class MessagePackWriter;

// A choice that a table filter sends.
NAMED_ENUM(ServerOption, Unknown, True, False)

struct RejectLimits {
    std::optional<int32_t> MinLevel;
    std::optional<int32_t> MaxLevel;
    std::optional<int32_t> MinChips;
    std::optional<int32_t> MaxChips;

    FIELDS(MinLevel, MaxLevel, MinChips, MaxChips)
};

// What a rule judges by, both by the same limits. A rule of a kind that we do not know is none.
NAMED_ENUM(RejectRuleKind, None, HighSkill, HighChips)

// Keeps players out who are too strong.
struct RejectRule {
    RejectRuleKind Kind{};
    RejectLimits Limits;

    void PackInto(MessagePackWriter& writer) const; // the kind as a text before the limits, nil for none
    void UnpackFrom(MessagePackReader& reader);

    FIELDS(Kind, Limits)
};

// A stake level of a game mode, and whom it admits.
struct BaseRoom {
    int64_t RoomId = 0;
    QString Name;
    int32_t Priority = 0;
    int32_t Users = 0;
    int64_t MaxCost = 0;
    int64_t MinCost = 0;
    int64_t MinChips = 0;
    bool IsDynamicRound = false;
    int32_t MaxRound = 0;
    int32_t MinLevel = 0;
    int64_t MinBoughtChips = 0; // admits in place of the level; below 1 it admits nobody
    std::vector<RejectRule> RejectRules;
    std::vector<int64_t> BetSplit; // between MinCost and MaxCost
    bool IsVip = false;
    bool IsWatchAndPlay = false;
    int32_t CommissionRate = 0;

    static constexpr int64_t WatchAndPlayId = 10;
    static constexpr int64_t StarsClubRoomId = 23;
    static constexpr int64_t VipRoomId = 25;
    static constexpr int64_t SocialRoomId = 801;

    bool IsRoomStarsClub() const { return RoomId == StarsClubRoomId; }
    bool IsRoomVip() const { return RoomId == VipRoomId; }
    bool IsSpecial() const { return IsRoomStarsClub() || IsRoomVip(); }
    bool IsSocial() const { return RoomId == SocialRoomId; }
    bool IsRegular() const { return !IsSpecial() && !IsSocial() && RoomId != WatchAndPlayId; }

    FIELDS(RoomId, Name, Priority, Users, MaxCost, MinCost, MinChips, IsDynamicRound, MaxRound, MinLevel,
           MinBoughtChips, RejectRules, BetSplit, IsVip, IsWatchAndPlay, CommissionRate)
};

// Options that a room fixes for its tables. 0 leaves one to the player, 1 is yes, another number no; voice chat is yes
// for any number but 0.
struct RoomSpecification {
    int32_t Help = 0;
    int32_t Team = 0;
    int32_t Incremental = 0;
    int32_t VoiceChat = 0;

    FIELDS(Help, Team, Incremental, VoiceChat)
};

struct Room : BaseRoom {
    std::optional<RoomSpecification> RoomSpec;

    FIELDS_AFTER(BaseRoom, RoomSpec)
};

// A room of the Risky and Vorid51 modes.
struct RiskyRoom : BaseRoom {
    bool Team = false;
    bool Incremental = false;
    bool Help = false;
    int64_t Bet = 0;
    std::vector<int32_t> BidsToBeFirst;

    FIELDS_AFTER(BaseRoom, Team, Incremental, Help, Bet, BidsToBeFirst)
};

using Vorid51Room = RiskyRoom;

struct WatchAndPlayRules {
    int64_t ButtonVisibilityThreshold = 0;
    int64_t EntranceThreshold = 0;
    int64_t EntranceMinChips = 0;

    FIELDS(ButtonVisibilityThreshold, EntranceThreshold, EntranceMinChips)
};

struct WatchAndPlayRoom {
    bool Active = false;
    WatchAndPlayRules Rules;
    int32_t GameBet = 0;
    int32_t RemainingPlayCount = 0;

    FIELDS(Active, Rules, GameBet, RemainingPlayCount)
};

// While it is active, the classic and VIP rooms are closed to players below both limits.
struct TableJoinRestriction {
    bool Active = false;
    int32_t MaxLevel = 0;
    int64_t MaxBoughtChips = 0;

    FIELDS(Active, MaxLevel, MaxBoughtChips)
};

// What a tournament room asks of a player.
struct TournamentJoinRestriction {
    int64_t RoomId = 0;
    int32_t LevelThreshold = 0;
    int32_t TicketThreshold = 0;
    int32_t StepCount = 0;
    int32_t ParticipationFee = 0;
    std::optional<int32_t> ParticipationSilverKeys;
    std::optional<int32_t> ParticipationGoldKeys;

    FIELDS(RoomId, LevelThreshold, TicketThreshold, StepCount, ParticipationFee, ParticipationSilverKeys,
           ParticipationGoldKeys)
};

struct TableFilter {
    int32_t Inc = 0;
    int32_t Help = 0;
    int32_t Team = 0;

    FIELDS(Inc, Help, Team)
};

// The filter that the server keeps for the player in a room.
struct RoomTableFilter {
    int32_t Bet = 0; // the place among the room's bet ranges
    ServerOption Inc{};
    ServerOption Help{};
    ServerOption Team{};
    ServerOption VoiceChat{};

    FIELDS(Bet, Inc, Help, Team, VoiceChat)
};

// A card of the main menu.
struct MenuItem {
    QString Id;
    QString Name;
    QString Server;
    std::vector<int64_t> Rooms;
    int32_t NumberOfUsers = 0;
    QString RedirectUrl;

    FIELDS(Id, Name, Server, Rooms, NumberOfUsers, RedirectUrl)
};
