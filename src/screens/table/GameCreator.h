#pragma once

#include "engine/popups/Transition.h"
#include "screens/doors/TableDoor.h"
#include "screens/table/TableController.h"

#include <set>

// Turns the server's "joined" into a table, behind the curtain. Until the table stands, the server's messages are held
// back, so none of them is lost.
class GameCreator {
public:
    explicit GameCreator(Client& client);

private:
    void OnJoined(const JoinTableResponse& joined);
    template <class AnyPlayer>
    void Create(GameType mode, const std::vector<AnyPlayer>& players, int32_t playerCount, bool isGift = false);
    void Create(TableSetup setup);
    bool HasTable() const { return _table && _table->IsActive(); }
    void LeaveRiskyTable();
    void CloseTable();
    void GiveUp(); // leaves a table that cannot be shown
    Task<void> Open(std::shared_ptr<TableController> next);
    Task<void> CoverScreens();
    Task<void> OnTableLeft(LeaveTableReason reason);
    bool MayResume();

    Client& _client;
    TableDoor& _door;
    Transition& _transition;
    std::shared_ptr<TableController> _table;
    std::set<GameType> _lobbies;                             // of Risky and 51, where the player is
    std::optional<std::pair<GameType, int64_t>> _riskyTable; // of these modes, where the player sits
    bool _comesBack = false;                                 // to the table that the login has told of
    bool _isPlayingNow = false;                              // the server looks for a table after "play now"
    std::optional<std::chrono::milliseconds> _outOfStep;     // when a table last had to ask for its state again
    int _opening = 0;                                        // number of the latest opening; older ones end silently
    bool _isOpening = false;

public:
    Lifetime lifetime;
};
