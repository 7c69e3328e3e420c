#pragma once

#include "engine/popups/Question.h"
#include "game/messages/TableMessages.h"
#include "sdk/core/Event.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <functional>

// What the rest of the game knows of the table at which the player sits. Whoever shows the table tells it here.
class TableDoor : public Single<TableDoor> {
public:
    // Filled by the room of the table.
    std::function<void()> closeTable = [] {};
    std::function<bool()> hasTable = [] { return false; };
    std::function<std::optional<Question>()> leaveQuestion = [] { return std::nullopt; }; // of a game that runs

    Event<> tableOpened;
    Event<LeaveTableReason> tableLeft; // the player is to see the menu; then the table can close

    Task<bool> NextTable(); // true when one stands; false when the server refuses, or says nothing for a while
    void EndWait(bool isSeated);

private:
    std::unique_ptr<TaskSource<bool>> _nextTable = std::make_unique<TaskSource<bool>>();

public:
    Lifetime lifetime;
};
