#include "game/foundation/commands/CompositeCommands.h"

ChainCommand::ChainCommand() {
    _steps.OnQueueEmpty.Subscribe(lifetime, [this] {
        if (!IsTerminated())
            Succeed();
    });
}

void ChainCommand::Enqueue(std::shared_ptr<QueueableCommand> command) {
    command->OnFailed.Subscribe(lifetime, [this](const Error& error) {
        Fail(error);
        _steps.ClearQueue();
    });
    _steps.Enqueue(std::move(command));
}

void ChainCommand::Start() {
    _steps.Seed();
    if (_steps.IsQueueEmpty())
        Succeed();
}

void ChainCommand::Finish(bool hasStarted) {
    if (!hasStarted)
        _steps.Seed();
    _steps.ForceToFinish();
}

void AsyncCompositeCommand::Start() {
    std::erase_if(_commands, [](const auto& command) { return command->IsCompleted(); });
    _running = _commands.size() + 1; // this call counts, too: it completes only when all have started
    const auto all = _commands;
    for (const auto& command : all) {
        command->OnCompleted.Subscribe(lifetime, [this] { CompleteWithLast(); });
        command->Execute();
    }
    CompleteWithLast();
}

void AsyncCompositeCommand::CompleteWithLast() {
    if (--_running == 0)
        Complete();
}

void AsyncCompositeCommand::Finish(bool) {
    const auto all = _commands;
    for (const auto& command : all)
        command->ForceToFinish();
}

void AsyncCompositeCommand::Stop() {
    const auto all = _commands;
    for (const auto& command : all)
        command->Terminate();
}
