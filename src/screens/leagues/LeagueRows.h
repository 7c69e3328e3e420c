#pragma once

#include "game/events/LeagueModels.h"

#include <QStringList>

// A player in a ranking, or the line under a range of prizes.
struct LeagueRankingRow {
    int32_t Rank = 0;
    QString UserId;
    QString Name;
    QString Score;
    QString Chest; // its name in the art; empty for none
    QString Bonus; // the chips in it
    bool IsOwn = false;
    bool HasExtraReward = false;
    QString Line;

    FIELDS(Rank, UserId, Name, Score, Chest, Bonus, IsOwn, HasExtraReward, Line)
};

// A group of leagues, or one of its other leagues below it while it is open.
struct LeagueGroupRow {
    int32_t Cell = 0;
    int32_t GroupId = 0;
    QString Name;
    QString Grades;
    QStringList Ranges; // with a prize each
    QStringList Prizes; // in per cent, those of the league and the extra chips behind them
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
