#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/doors/StoreVisit.h"
#include "screens/table/felt/TableView.h"

// What each part of a table's screen is made with. The popups that a part opens close with the screen.
struct TableScene {
    Client& client;
    Table& table;
    TableView& view;
    Controller& screen;

    bool IsSpectator() const { return !table.GetPlayerRack(); }
    bool IsMyTurn() const { return !IsSpectator() && table.GetPlayerRack()->IsOnTurn(); }
    std::vector<Player> Players() const; // by place
    bool IsFull() const;                 // of people
    bool IsGift() const;                 // nobody has a stake in it

    StoreVisit WayToStore(StoreSection section) const; // at tournaments one needs tickets, whatever is asked for
};
