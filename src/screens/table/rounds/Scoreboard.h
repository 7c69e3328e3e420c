#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/messages/GameMessages.h"

struct ScoreboardData {
    static constexpr int32_t mostRounds = 100; // guards against wrong data of the server

    GameData Data;
    std::vector<Player> Players;
    std::vector<std::vector<PlayerScore>> RoundScores; // by round and seat
};

struct ScorePlayer {
    QString Name;
    QString Chips;
    QString UserId;

    bool operator==(const ScorePlayer&) const = default;
    FIELDS(Name, Chips, UserId)
};

struct ScoreRow {
    int32_t Number = 0;
    QStringList Scores; // by column; "-" for 0, empty for a round that is still to come
    QStringList Penalties;

    bool operator==(const ScoreRow&) const = default;
    FIELDS(Number, Scores, Penalties)
};

class ScoreboardView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* players READ Players CONSTANT)
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(QStringList settings MEMBER _settings NOTIFY changed)
    Q_PROPERTY(QStringList totals MEMBER _totals NOTIFY changed) // one for each player, or for each of two teams

public:
    QAbstractItemModel* Players() { return &_players; }
    QAbstractItemModel* Rows() { return &_rows; }
    void SetScoreboardData(const ScoreboardData& data);
    const RecordList<ScoreRow>& ScoreRows() const { return _rows; }
    const QStringList& Totals() const { return _totals; }

Q_SIGNALS:
    void changed();

private:
    RecordList<ScorePlayer> _players;
    RecordList<ScoreRow> _rows;
    QStringList _settings;
    QStringList _totals;
};

// The scores of all rounds of the running game. Partners stand side by side.
class Scoreboard : public Popup<ScoreboardView> {
public:
    explicit Scoreboard(ScoreboardData data) : _data(std::move(data)) {}

    PanelName Panel() const override { return PanelName::ScoreboardPanel; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;

    ScoreboardData _data;
};
