#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "engine/panels/Panels.h"
#include "game/Client.h"
#include "game/events/ExpressEventService.h"

// The stakes and wins of everybody on the train, since this player came aboard.
struct ExpressTotals {
    std::map<QString, ExpressPlayerModel> Players; // everybody who has staked or won, with the sums
    float MaxMultiplierAllTime = 0;

    int64_t Bet() const;
    int64_t Won() const;
    double SystemWinRatio() const; // in per cent of the stakes

    // The 50 best players, then the 50 worst, in the same order and without repeating anybody.
    std::vector<ExpressPlayerModel> BestAndWorst() const;
};

// The texts for one player's sums.
struct ExpressSums {
    QString Name;
    QString Lines;
    int32_t Sign = 0; // whether the player has won or lost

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

// Collects the sums while the player is on the train, and shows them to testers over the right third of the screen.
class ExpressStatistics {
public:
    ExpressStatistics(Client& client, Panels& panels);

    void ShowPanel();
    void HidePanel();
    void ResetData(); // the panel stays empty until it is opened again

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
    std::unique_ptr<Lifetime> _stay; // exists while the player is on the train
    Timer _refreshing;

public:
    Lifetime lifetime;
};
