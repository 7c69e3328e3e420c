#pragma once

#include "game/foundation/Error.h"
#include "sdk/core/Event.h"

// A step that others wait for: a tile that flies, coins that are counted, a popup between two rounds. A
// `CommandExecutor` starts it, and it tells when it has completed, exactly once. It can be ended at any moment, so
// nobody waits for ever. Purchases, logins and other flows are coroutines and never wait in a queue.
class QueueableCommand {
public:
    virtual ~QueueableCommand() = default;

    void Execute();       // starts it; it may complete before this returns
    void ForceToFinish(); // completes it at once, with all its effect
    void Terminate();     // completes it at once, without the rest; before its start it never has an effect

    bool IsCompleted() const { return _isCompleted; }
    virtual QString Name() const = 0; // for the log

    Event<> OnCompleted; // however it ended, after one of the next two
    Event<> OnSucceeded;
    Event<Error> OnFailed;
    Event<int32_t> OnProgressUpdate;

protected:
    virtual void Start() = 0; // ends with one of Complete, Succeed and Fail, at once or later
    virtual void Finish(bool hasStarted) = 0;
    virtual void Stop() {}

    void Complete();
    void Succeed();
    void Fail(const Error& error);

    bool HasStarted() const { return _hasStarted; }
    bool IsTerminated() const { return _isTerminated; }

private:
    bool _hasStarted = false;
    bool _isTerminated = false;
    bool _isCompleted = false;

public:
    Lifetime lifetime;
};

class QueueableActionCommand : public QueueableCommand {
public:
    explicit QueueableActionCommand(std::function<void()> action) : _action(std::move(action)) {}

    QString Name() const override { return "QueueableActionCommand"; }

private:
    void Start() override {
        _action();
        Complete();
    }
    void Finish(bool hasStarted) override {
        if (!hasStarted)
            _action();
    }

    std::function<void()> _action;
};
