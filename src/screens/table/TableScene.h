#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/doors/StoreVisit.h"
#include "screens/table/felt/TableView.h"

// Everything that the parts of a table's screen need. Popups that a part opens close with the screen.
struct TableScene {
    Client& client;
    Table& table;
    TableView& view;
    Controller& screen;
    bool isSaidToBeGift; // by the server, whatever the room

    bool IsSpectator() const { return !table.GetPlayerRack(); }
    bool IsMyTurn() const { return !IsSpectator() && table.GetPlayerRack()->IsOnTurn(); }
    std::vector<Player> Players() const; // in the order of places
    bool IsFull() const;                 // every seat is taken by a person
    bool IsGift() const;                 // a game that nobody pays for

    StoreVisit WayToStore(StoreSection section) const; // at tournaments always for tickets
};
