#pragma once

#include "sdk/core/Task.h"

#include <deque>
#include <functional>

// Lets one piece of work run at a time, in the order in which it was asked for:
//
//     co_await _saving.Lock([this] { return Save(); });
//
// Whoever waits for a piece hears of its end before the next one starts. Work that fails harms only its own caller.
class TaskLock {
public:
    template <class Creator> auto Lock(Creator taskCreator) -> decltype(taskCreator()) {
        return Queue(std::function(std::move(taskCreator)));
    }

private:
    template <class T> Task<T> Queue(std::function<Task<T>()> taskCreator) {
        const auto caller = std::make_shared<TaskSource<T>>();
        _queuedTasks.push_back([this, taskCreator, caller] { return Run(taskCreator, caller); });
        if (_queuedTasks.size() == 1)
            Work();
        return caller->GetTask();
    }

    Task<void> Work() {
        while (!_queuedTasks.empty()) {
            const auto run = _queuedTasks.front(); // stays there, so that nobody else starts
            co_await run();
            _queuedTasks.pop_front();
        }
    }

    template <class T> Task<void> Run(std::function<Task<T>()> taskCreator, std::shared_ptr<TaskSource<T>> caller) {
        try {
            if constexpr (std::is_void_v<T>) {
                co_await taskCreator();
                caller->Set();
            } else {
                caller->Set(co_await taskCreator());
            }
        } catch (const Cancelled&) {
            caller->Cancel();
        } catch (...) {
            caller->Fail(std::current_exception());
        }
    }

    std::deque<std::function<Task<void>()>> _queuedTasks; // the first one runs

public:
    Lifetime lifetime;
};
