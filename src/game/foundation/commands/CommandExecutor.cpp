#include "game/foundation/commands/CommandExecutor.h"

#include "game/foundation/Logger.h"
#include "sdk/core/Retire.h"

void CommandExecutor::SeedEachFrame() {
    FrameClock::Instance().Each(FrameStep::Update, lifetime, [this] { Seed(); });
}

void CommandExecutor::Enqueue(std::shared_ptr<QueueableCommand> command, int32_t priority) {
    Logger::Info(QString("[%1] command queued %2").arg(_name, command->Name()));
    _queue.emplace(priority, std::move(command));
}

void CommandExecutor::Seed() {
    if (std::exchange(_isSeeding, true))
        return;
    for (DropCompleted(); !_current && !_queue.empty(); DropCompleted()) {
        const auto command = _queue.extract(_queue.begin()).mapped();
        _current = command;
        command->OnCompleted.Subscribe(lifetime, [this, started = command.get()] { OnCompleted(started); });
        Logger::Info(QString("[%1] executed %2. Remaining command count is %3")
                         .arg(_name, command->Name(), QString::number(_queue.size())));
        command->Execute();
    }
    _isSeeding = false;
}

// Some complete before their turn: what they wait for has happened already.
void CommandExecutor::DropCompleted() {
    while (!_queue.empty() && _queue.begin()->second->IsCompleted())
        _queue.erase(_queue.begin());
}

void CommandExecutor::OnCompleted(const QueueableCommand* command) {
    if (_current.get() != command)
        return;
    Logger::Info(QString("[%1] completed %2. Remaining command count is %3")
                     .arg(_name, command->Name(), QString::number(_queue.size())));
    OnCommandCompleted.Raise(); // a handler may clear the queue
    if (_current)
        Retire(std::exchange(_current, nullptr));
    DropCompleted();
    if (_queue.empty())
        OnQueueEmpty.Raise();
    else
        Seed();
}

void CommandExecutor::ForceToFinish() {
    const bool wasSeeding = std::exchange(_isSeeding, false); // a command itself may ask for it
    while (const auto command = _current) {
        command->ForceToFinish();
        if (_current == command) // it was just telling that it has completed
            _current = nullptr;
        Seed();
    }
    _isSeeding = wasSeeding;
    _queue.clear();
}

void CommandExecutor::ClearQueue() {
    Logger::Info(QString("[%1] clearing queue.").arg(_name));
    _queue.clear();
    if (const auto command = _current) {
        command->Terminate();
        if (_current == command)
            _current = nullptr;
    }
}
