#pragma once

#include "game/foundation/commands/QueueableCommand.h"

#include <map>
#include <memory>

// Runs one command after the other: the lowest priority first, equal ones in the order in which they came.
//
//     _animations.Enqueue(std::make_shared<AsyncMethodCallCommand>([this] { return view->CountChips(); }));
//     _animations.Seed();
//
// No build uses it yet: today's screens wait in coroutines. It is there for animations that have to be put in order,
// and may be forced to their end together.
class CommandExecutor {
public:
    explicit CommandExecutor(const QString& name = "LocalCommandExecutor") : _name(name) {}
    void SeedEachFrame();

    void Enqueue(std::shared_ptr<QueueableCommand> command, int32_t priority = 0);
    void Seed(); // starts what is queued, unless a command is running

    void ForceToFinish(); // runs the rest in its order and at once; without a running command it only empties the queue
    void ClearQueue();    // what waits never runs, and the running command is terminated

    bool IsExecuting() const { return _current != nullptr; }
    bool IsQueueEmpty() const { return !_current && _queue.empty(); }

    Event<> OnCommandCompleted; // before the next one starts
    Event<> OnQueueEmpty;       // a command has completed, and nothing is left to run

private:
    void DropCompleted();
    void OnCompleted(const QueueableCommand* command);

    QString _name;
    std::multimap<int32_t, std::shared_ptr<QueueableCommand>> _queue;
    std::shared_ptr<QueueableCommand> _current;
    bool _isSeeding = false; // a command that completes at once leaves the next one to the loop: no stack grows

public:
    Lifetime lifetime;
};
