#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/leagues/LeagueRows.h"

// The first three players on the podium, the others below.
class LeagueChampsView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* first READ First CONSTANT)
    Q_PROPERTY(QAbstractItemModel* others READ Others CONSTANT)
    Q_PROPERTY(int ownPlace MEMBER _ownPlace NOTIFY changed) // index among the others; -1 if the player is not there

public:
    void Show(std::vector<LeagueRankingRow> champions);

    QAbstractItemModel* First() { return &_first; }
    QAbstractItemModel* Others() { return &_others; }

Q_SIGNALS:
    void changed();
    void playerPressed(const QString& userId);

private:
    RecordList<LeagueRankingRow> _first;
    RecordList<LeagueRankingRow> _others;
    int _ownPlace = -1;
};

// The winners of the last season.
class LeagueChampsPopup : public Popup<LeagueChampsView> {
public:
    LeagueChampsPopup(Client& client, std::vector<LeagueUser> champions)
        : _client(client),
          _champions(std::move(champions)) {}

    PanelName Panel() const override { return PanelName::LeagueChampsPopupView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;

    Client& _client;
    std::vector<LeagueUser> _champions;
};
