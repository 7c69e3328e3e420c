#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "screens/leagues/LeagueRows.h"

// One league: the player's standing, and behind three tabs the ranking of the own group, all groups, and the rules.
class LeagueView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)
    Q_PROPERTY(QString family MEMBER _family NOTIFY changed) // of the pictures of its emblems
    Q_PROPERTY(QString emblem MEMBER _emblem NOTIFY changed)
    Q_PROPERTY(QString group MEMBER _group NOTIFY changed)
    Q_PROPERTY(QString season MEMBER _season NOTIFY changed)
    Q_PROPERTY(QString rule MEMBER _rule NOTIFY changed)

    Q_PROPERTY(QString reward MEMBER _reward NOTIFY changed) // for the present rank
    Q_PROPERTY(int rank MEMBER _rank NOTIFY changed)
    Q_PROPERTY(int rewardsEnd MEMBER _rewardsEnd NOTIFY changed) // the last rank with a prize
    Q_PROPERTY(int lastRank MEMBER _lastRank NOTIFY changed)
    Q_PROPERTY(QString nextEmblem MEMBER _nextEmblem NOTIFY changed)
    Q_PROPERTY(QString nextGroup MEMBER _nextGroup NOTIFY changed) // empty in the highest group

    Q_PROPERTY(QAbstractItemModel* players READ Players CONSTANT)
    Q_PROPERTY(int ownPlace MEMBER _ownPlace NOTIFY changed) // index among `players`; -1 if the player is not there
    Q_PROPERTY(QString champion MEMBER _champion NOTIFY changed)
    Q_PROPERTY(QString championId MEMBER _championId NOTIFY changed)
    Q_PROPERTY(QAbstractItemModel* groups READ Groups CONSTANT)

    Q_PROPERTY(QString time MEMBER _time NOTIFY timeChanged)
    Q_PROPERTY(bool isOver MEMBER _isOver NOTIFY timeChanged)

public:
    void Show(const LeagueDetailsModel& league, const QString& ownId);
    void SetTimeLeft(int64_t seconds);

    QAbstractItemModel* Players() { return &_players; }
    QAbstractItemModel* Groups() { return &_groups; }
    Q_INVOKABLE int toggleGroup(int cell); // closes the others; returns how many leagues have come into sight
    Q_INVOKABLE void closeGroups() { toggleGroup(-1); }

Q_SIGNALS:
    void changed();
    void timeChanged();
    void championsPressed();
    void playerPressed(const QString& userId);

private:
    std::optional<LeagueDetailsModel> _league;
    QString _title;
    QString _family;
    QString _emblem;
    QString _group;
    QString _season;
    QString _rule;
    QString _reward;
    int _rank = 0;
    int _rewardsEnd = 0;
    int _lastRank = 0;
    QString _nextEmblem;
    QString _nextGroup;
    RecordList<LeagueRankingRow> _players;
    int _ownPlace = -1;
    QString _champion;
    QString _championId;
    RecordList<LeagueGroupRow> _groups;
    int _openGroup = -1;
    QString _time;
    bool _isOver = false;
};
