#pragma once

#include "engine/popups/Transition.h"
#include "screens/doors/TableDoor.h"
#include "screens/table/TableController.h"

// Turns a join answer into a table, behind the curtain. Until it stands, the server's messages are held, so none of
// them is lost.
class GameCreator {
public:
    explicit GameCreator(Client& client);

private:
    void OnJoined(const JoinTableResponse& joined);
    template <class AnyPlayer> void Create(GameType mode, const std::vector<AnyPlayer>& players, int32_t playerCount);
    void Create(TableSetup setup);
    bool HasTable() const { return _table && _table->IsActive(); }
    void CloseTable();
    void GiveUp(); // a table that cannot be shown
    Task<void> Open(std::shared_ptr<TableController> next);
    Task<void> CoverScreens();
    Task<void> OnTableLeft(LeaveTableReason reason);
    bool MayResume();

    Client& _client;
    TableDoor& _door;
    Transition& _transition;
    std::shared_ptr<TableController> _table;
    bool _inRisky = false;
    bool _inVorid51 = false;
    bool _isPlayingNow = false;                          // the server looks for a table that suits him
    std::optional<std::chrono::milliseconds> _outOfStep; // when a table was last
    int _opening = 0;                                    // the latest; whoever comes before it undoes nothing any more

public:
    Lifetime lifetime;
};
