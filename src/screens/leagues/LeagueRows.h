#pragma once

#include "game/events/LeagueModels.h"

#include <QStringList>

// A player in a ranking, or the line under a range of prizes.
struct LeagueRankingRow {
    int32_t Rank = 0;
    QString UserId;
    QString Name;
    QString Score;
    QString Chest; // name of its picture; empty for none
    QString Bonus; // the chips in it
    bool IsOwn = false;
    bool HasExtraReward = false;
    QString Line;

    FIELDS(Rank, UserId, Name, Score, Chest, Bonus, IsOwn, HasExtraReward, Line)
};

// A group of leagues, or another league of the group that is open above it.
struct LeagueGroupRow {
    int32_t Cell = 0;
    int32_t GroupId = 0;
    QString Name;
    QString Grades;
    QStringList Ranges; // of ranks, each with a prize
    QStringList Prizes; // in per cent; the last two are the league's prize and the extra chips
    bool IsInner = false;
    bool HasOthers = false;
    bool IsOpen = false;

    FIELDS(Cell, GroupId, Name, Grades, Ranges, Prizes, IsInner, HasOthers, IsOpen)
};

struct LeagueRows {
    static std::vector<LeagueRankingRow> Players(const std::vector<LeagueUser>& players, const QString& ownId);
    static std::vector<LeagueRankingRow> Ranking(const LeagueDetailsModel& league, const QString& ownId);
    static std::vector<LeagueGroupRow> Groups(const LeagueDetailsModel& league, int openCell); // -1 for none
    static int PlaceOfOwn(const std::vector<LeagueRankingRow>& rows);                          // -1 for none
    static QString ChestOf(ELeagueChest chest);
    static QString Percent(int64_t number);

    static LeagueDetailsModel Sample();
};
