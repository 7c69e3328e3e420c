#pragma once

#include "sdk/core/tasks/TaskLock.h"
#include "sdk/core/util/Preconditions.h"

#include <map>

// A `TaskLock` for each name that has work: what has the same name runs one after another. No build uses it yet: it is
// there for downloads that several features ask for.
class ExclusiveTasks {
public:
    static constexpr size_t MaxExclusiveTasks = 256;

    template <class Creator> auto RunExclusively(const QString& id, Creator taskCreator) -> decltype(taskCreator()) {
        return Run(id, std::function(std::move(taskCreator)));
    }

private:
    template <class T> Task<T> Run(QString id, std::function<Task<T>()> taskCreator) {
        std::erase_if(_locks, [](const auto& each) { return each.second.expired(); });
        std::shared_ptr<TaskLock> lock = _locks[id].lock();
        if (!lock) {
            const QString tooMany = "Too many exclusive tasks are created ";
            if (!Preconditions::True(_locks.size() <= MaxExclusiveTasks, tooMany + "{0}", MaxExclusiveTasks))
                throw std::runtime_error((tooMany + QString::number(MaxExclusiveTasks)).toStdString());
            lock = std::make_shared<TaskLock>();
            _locks[id] = lock;
        }
        co_return co_await lock->Lock(taskCreator);
    }

    std::map<QString, std::weak_ptr<TaskLock>> _locks; // each lives as long as somebody waits for it

public:
    Lifetime lifetime;
};
