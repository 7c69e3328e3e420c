#pragma once

#include "game/foundation/web/LeagueEvents.h"

NAMED_ENUM(ELeagueDirectory, Lobby, Spin, Popup, AutoOpen, ExpressGame) // from where a league is opened
NAMED_ENUM(ELeagueChest, None, Legendary, Epic, Elite, Victory, Common)

struct LeagueHelpers {
    static ELeagueEvent GetELeagueEvent(const QString& name); // NONE for any other name
    static ELeagueChest GetELeagueChest(const QString& name);
    static QString GetLeagueNameByNumber(int32_t number);
    static QString GetLeagueGroupNameByGroupId(int32_t groupId);
    static QString Emblem(const char* family, int32_t groupId);            // from the champions' to the amateurs'
    static QString GetLeagueGroupFullName(int32_t groupId, int32_t grade); // "Masters - 3"; nothing below 0
};

// Where a player stands in the order of an event: its leagues have groups, and these have grades.
struct LeaguePlace {
    int32_t LeagueNumber = 0; // 0 is the league of the champions
    int32_t GroupId = 0;      // 0 are the champions, 4 the amateurs
    int32_t GradeId = 0;
};

// What some ranks get, in per cent. Their text is one rank, or the first and the last one: "4-10".
struct LeaguePrizeByRankModel {
    QString Range;
    int64_t Prize = 0;
    int32_t ParsedMinRangeNumber = 0;
    int32_t ParsedMaxRangeNumber = 0;

    static std::vector<LeaguePrizeByRankModel> Of(const LeaguePrize& prize);
    bool Holds(int32_t rank) const { return ParsedMinRangeNumber <= rank && rank <= ParsedMaxRangeNumber; }
    bool IsReadable() const { return ParsedMinRangeNumber > 0 && ParsedMinRangeNumber <= ParsedMaxRangeNumber; }
};

// A group of one league, and what it brings in per cent.
struct LeagueGroupModel {
    int32_t ParentLeagueId = 0; // its number
    int32_t Id = 0;
    int32_t Capacity = 0;
    std::vector<int32_t> GradeIds; // in their order
    std::vector<LeaguePrizeByRankModel> Prizes;
    int32_t LeagueRewards = 0;
    int32_t ExtraChipRewards = 0;

    QString GradesRange() const;
    int32_t RewardsStartRank() const; // the last one with a prize
};

// How far a player has come: from the last rank past the first that gets a prize to the top.
struct LeagueUserRankingsModel {
    int32_t MyRank = 0;
    int32_t LatestRank = 0;
    int32_t RewardsStartRank = 0;
};

struct LeagueRankingsMenuModel {
    int64_t RewardAmount = 0; // chips, for the present rank
    LeaguePlace Next;
    LeagueUserRankingsModel Rankings;

    bool HasNextLeague() const { return Next.GradeId > 0; }
};

// All that the service tells of one running event.
class LeagueDetailsModel {
public:
    LeagueDetailsModel(int32_t eventId, ELeagueEvent leagueEvent, LeagueDetailResponse answer);

    int32_t EventId;
    ELeagueEvent LeagueEvent;
    int32_t SeasonNumber;
    float LeagueRewardsPointsPercent;
    CurrentLeagueDetail Current; // the player's group, and the player in it
    std::vector<LeagueUser> Champions;

    LeaguePlace Place() const;
    bool HasMe() const;
    const LeagueGroupModel* GetLeagueGroupModel(int32_t leagueNumber, int32_t groupId) const; // null for none
    int32_t GetGradeNumber(const LeaguePlace& place) const;                                   // from 1; -1 for none
    int32_t ShownGrade(const LeaguePlace& place) const; // its number, or its id where the rules do not name it
    LeagueRankingsMenuModel GetRankingsMenuModel() const;

    // One cell for each group, with that group of each league. The champions have a league of their own.
    std::vector<std::vector<LeagueGroupModel>> GetAllLeaguesCellModels() const;

private:
    std::vector<LeagueGroupModel> _groups; // by league
};

// What a season has brought, until it is collected.
struct LeagueRewardPopupModel {
    int32_t EventId = 0;
    int32_t SegmentId = 0;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
    LeaguePlace Place;
    int32_t Rank = 0;
    int64_t Score = 0;
    int64_t EarnedChips = 0;
    std::vector<LeaguePrizeByRankModel> Prizes;
    int32_t LeagueRewards = 0;
    int32_t ExtraChipRewards = 0;
    ELeagueChest Chest = ELeagueChest::None;
    int32_t Capacity = 0;

    int32_t PriceRewardsRangeIndex() const; // -1 for a rank without a prize
};

// How the player stands after a game.
struct AdditionalLeagueData {
    int32_t EventId = 0;
    int32_t SegmentId = 0;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
    int64_t TableId = 0;
    LeaguePlace Place;
    LeagueUserRankingsModel Rankings;
    int64_t Score = 0;
};

// One kind of event, as its card in the menu shows it.
struct MainViewLeagueSectionDetailModel {
    int32_t EventId = -1; // of the running one, or else of the next; -1 for none
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
    ::EventRule EventRule;
    bool IsEventActive = false; // it runs or is announced
    bool HasEventStarted = false;
    std::chrono::milliseconds StartTime{0}; // on the frame clock
    std::chrono::milliseconds FinishTime{0};
    bool HasUnclaimedReward = false; // of the last season, while no other runs

    bool IsEventVisibilityRequirementPassed(int32_t level) const { return level >= EventRule.MinReqLevel(); }
};

// Two kinds of events share each place of the menu. This tells which of them has it now.
struct MainViewLeagueSectionModel {
    MainViewLeagueSectionDetailModel Top;    // the championship or the fortune teller
    MainViewLeagueSectionDetailModel Middle; // the wheel or the express
    MainViewLeagueSectionDetailModel Bottom; // Risky or 51

    bool HasAnyEventVisibilityRequirementPassed(int32_t level) const {
        return Top.IsEventVisibilityRequirementPassed(level) || Middle.IsEventVisibilityRequirementPassed(level)
               || Bottom.IsEventVisibilityRequirementPassed(level);
    }
};
