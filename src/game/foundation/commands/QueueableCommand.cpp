#include "game/foundation/commands/QueueableCommand.h"

void QueueableCommand::Execute() {
    if (_isCompleted || std::exchange(_hasStarted, true))
        return;
    if (_isTerminated)
        return Complete();
    bool isFine = false;
    Guarded("Command", [&] {
        Start();
        isFine = true;
    });
    if (!isFine)
        Complete(); // what waits behind it goes on
}

void QueueableCommand::ForceToFinish() {
    if (_isCompleted)
        return;
    const bool hasStarted = std::exchange(_hasStarted, true);
    Guarded("Command", [&] { Finish(hasStarted); });
    Complete();
}

void QueueableCommand::Terminate() {
    if (std::exchange(_isTerminated, true) || !_hasStarted || _isCompleted)
        return;
    Guarded("Command", [&] { Stop(); });
    Complete();
}

void QueueableCommand::Complete() {
    if (!std::exchange(_isCompleted, true))
        OnCompleted.Raise();
}

void QueueableCommand::Succeed() {
    if (_isCompleted)
        return;
    OnSucceeded.Raise();
    Complete();
}

void QueueableCommand::Fail(const Error& error) {
    if (_isCompleted)
        return;
    OnFailed.Raise(error);
    Complete();
}
