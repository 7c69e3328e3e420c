#pragma once

#include "engine/popups/Transition.h"
#include "screens/table/TableController.h"

// Turns a join answer into a table, behind the curtain. Until it stands, the server's messages are held, so none of
// them is lost.
class GameCreator {
public:
    GameCreator(const TableParts& parts, Transition& transition);

    Event<> tableOpened;
    Event<LeaveTableReason> tableLeft; // the player is to see the menu; then the table can close
    void CloseTable();
    Task<bool> NextTable(); // true when one stands; false when the server refuses, or says nothing for a while
    bool HasTable() const { return _table && _table->IsActive(); }
    const TableController* RunningGame() const { return HasTable() && _table->IsGameActive() ? _table.get() : nullptr; }

private:
    template <class AnyPlayer> void Create(GameType mode, const std::vector<AnyPlayer>& players, int32_t playerCount);
    void Create(TableSetup setup);
    void EndWait(bool isSeated); // of whoever waits for the next table
    void GiveUp();               // a table that cannot be shown
    Task<void> Open(std::shared_ptr<TableController> next);
    Task<void> CoverScreens();
    template <class Request> Task<void> ChangeTable(Request request);
    void OnTableLeft(LeaveTableReason reason);
    bool MayResume();

    GameService& _game;
    TableParts _parts;
    Transition& _transition;
    std::shared_ptr<TableController> _table;
    std::unique_ptr<TaskSource<bool>> _nextTable = std::make_unique<TaskSource<bool>>();
    bool _inRisky = false;
    bool _inVorid51 = false;
    bool _isPlayingNow = false; // the server looks for a table that suits him
    bool _isChangingTable = false;
    std::optional<std::chrono::milliseconds> _outOfStep; // when a table was last
    std::optional<LeaveTableReason> _hasLeft;            // the table that is still to be seen while the seat changes
    int _opening = 0;                                    // the latest; whoever comes before it undoes nothing any more

public:
    Lifetime lifetime;
};
