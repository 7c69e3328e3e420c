#pragma once

#include "game/foundation/commands/CommandExecutor.h"

#include <vector>

// Several steps as one. The first that fails fails the chain, and the others never run.
class ChainCommand : public QueueableCommand {
public:
    ChainCommand();

    void Enqueue(std::shared_ptr<QueueableCommand> command);
    QString Name() const override { return "ChainCommand"; }

private:
    void Start() override;
    void Finish(bool hasStarted) override;
    void Stop() override { _steps.ClearQueue(); }

    CommandExecutor _steps{"ChainCommand"};
};

// Starts all at once and completes with the last of them, also if some fail.
class AsyncCompositeCommand : public QueueableCommand {
public:
    void Add(std::shared_ptr<QueueableCommand> command) { _commands.push_back(std::move(command)); }
    const std::vector<std::shared_ptr<QueueableCommand>>& Commands() const { return _commands; }
    QString Name() const override { return "AsyncCompositeCommand"; }

private:
    void Start() override;
    void Finish(bool hasStarted) override;
    void Stop() override;
    void CompleteWithLast();

    std::vector<std::shared_ptr<QueueableCommand>> _commands;
    size_t _running = 0;
};
