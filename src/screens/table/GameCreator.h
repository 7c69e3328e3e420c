#pragma once

#include "screens/table/TableController.h"

// Turns a join answer into a table. Until it stands, the server's messages are held, so none of them is lost.
class GameCreator {
public:
    GameCreator(GameService& game, const User& user, Prefs* prefs);

    Event<> tableOpened;
    Event<> tableClosed;                                     // by the player or the server; not with the connection
    Task<void> NextTable() { return _nextTable->GetTask(); } // ends when one stands

private:
    void Create(TableSetup setup);
    Task<void> Open(std::shared_ptr<TableController> controller);
    template <class AnyPlayer>
    TableSetup SetupFor(GameType mode, const std::vector<AnyPlayer>& players, int32_t playerCount) const;

    GameService& _game;
    const User& _user;
    Prefs* _prefs;
    std::shared_ptr<TableController> _table;
    std::unique_ptr<TaskSource<void>> _nextTable = std::make_unique<TaskSource<void>>();
    bool _inRisky = false;
    bool _inVorid51 = false;

public:
    Lifetime lifetime;
};
