#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/lobby/TournamentRoomDetail.h"

class TournamentRulesView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QStringList rooms MEMBER _rooms NOTIFY changed) // a line for each room: stages and losses

public:
    void SetStages(const QStringList& rooms);

Q_SIGNALS:
    void changed();

private:
    QStringList _rooms;
};

// At a table it tells the player when it is the player's turn.
class TournamentRulesPopup : public Popup<TournamentRulesView> {
public:
    TournamentRulesPopup(Client& client, TournamentSelectionType selection) : _client(client), _selection(selection) {}

    PanelName Panel() const override { return PanelName::TournamentRulesView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { ShowStages(); }
    void ShowStages();

    Client& _client;
    TournamentSelectionType _selection;
};
