#include "game/foundation/commands/WaitingCommands.h"

#include "game/foundation/Logger.h"

void AsyncMethodCallCommand::Start() {
    Run();
    if (IsCompleted())
        return;
    _longest.Start(Longest, [this] {
        if (IsCompleted()) // a group keeps its commands until the last of them has completed
            return;
        Logger::Error("stuck at command: " + Name());
        Complete();
    });
}

Task<void> AsyncMethodCallCommand::Run() {
    try {
        co_await _method();
    } catch (const Cancelled&) { // whose animation it was, is gone
    } catch (...) {
        LogFailure("AsyncMethodCallCommand", std::current_exception());
    }
    Complete();
}
