#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "engine/panels/Panels.h"
#include "game/Client.h"
#include "game/events/ExpressEventService.h"

// What has been staked and won on the express since the player came aboard.
struct ExpressTotals {
    std::map<QString, ExpressPlayerModel> Players; // who has staked or won, with his sums
    float MaxMultiplierAllTime = 0;

    int64_t Bet() const;
    int64_t Won() const;
    double SystemWinRatio() const; // in per cent of the stakes

    // The best 50, then the worst 50 of the same order, nobody twice.
    std::vector<ExpressPlayerModel> BestAndWorst() const;
};

// A passenger's sums, as they are shown.
struct ExpressSums {
    QString Name;
    QString Lines;
    int32_t Sign = 0; // of what he has won

    FIELDS(Name, Lines, Sign)
};

class ExpressStatisticsView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString totals MEMBER _totals NOTIFY changed) // empty if there is nothing to show
    Q_PROPERTY(QAbstractItemModel* players READ Players CONSTANT)

public:
    static PanelRow Row();

    void Show(const ExpressTotals& totals, const std::vector<ExpressPlayerModel>& present);
    void Clear();

Q_SIGNALS:
    void changed();

private:
    QAbstractItemModel* Players() { return &_players; }

    QString _totals;
    RecordList<ExpressSums> _players;
};

// Collects as long as the player is aboard, and shows it to testers over the right third of the screen.
class ExpressStatistics {
public:
    ExpressStatistics(Client& client, Panels& panels);

    void ShowPanel();
    void HidePanel();
    void ResetData(); // the panel is empty until it is asked for again

    const ExpressTotals& Totals() const { return _totals; }

private:
    void Begin();
    void End();
    void Refresh();

    ExpressEventService& _service;
    Panels& _panels;
    ExpressTotals _totals;
    std::shared_ptr<ExpressStatisticsView> _view;
    bool _isEmptied = false;
    std::unique_ptr<Lifetime> _stay; // on the train
    Timer _refreshing;

public:
    Lifetime lifetime;
};
