#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/lobby/TableList.h"

// Choices are numbered as the panel lists them: yes, no preference, no.
class TableFilterView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap room MEMBER _room NOTIFY changed) // see RoomTexts
    Q_PROPERTY(QString rounds MEMBER _rounds NOTIFY changed)
    Q_PROPERTY(QStringList bets MEMBER _bets NOTIFY changed)
    Q_PROPERTY(int bet MEMBER _bet NOTIFY changed)
    Q_PROPERTY(QVariantList options READ Options NOTIFY changed)

public:
    void Show(const TableList& list);
    QVariantList Options() const { return _options; }

Q_SIGNALS:
    void betChosen(int index);
    void optionChosen(int option, int choice); // number of the option, and of its choice
    void applyPressed();
    void changed();

private:
    QVariantMap _room;
    QString _rounds;
    QStringList _bets;
    int _bet = 0;
    QVariantList _options;
};

// What kind of tables the player wants to see. Each choice changes the list at once; the server is told after the last
// press.
class TableFilterPopup : public Popup<TableFilterView> {
public:
    TableFilterPopup(Client& client, TableList& list) : _client(client), _list(list) {}

    PanelName Panel() const override { return PanelName::TableFilterView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void Choose(int option, int choice);

    Client& _client;
    TableList& _list;
};
