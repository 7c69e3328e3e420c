#pragma once

#include <QThread>

#include <map>
#include <mutex>
#include <numeric>
#include <string>
#include <unordered_set>

extern quintptr Q_CORE_EXPORT qtHookData[]; // where tools hook into Qt

// Knows the objects of Qt that its thread makes while it lives. How many threads read pictures beside it, and how long
// they wait for more, is left to Qt.
class LiveObjects {
public:
    LiveObjects() {
        _thread = QThread::currentThreadId();
        qtHookData[added] = reinterpret_cast<quintptr>(+[](QObject* object) {
            if (QThread::currentThreadId() == _thread) {
                const std::lock_guard guard(_lock);
                _alive.insert(object);
            }
        });
        qtHookData[removed] = reinterpret_cast<quintptr>(+[](QObject* object) {
            const std::lock_guard guard(_lock);
            _alive.erase(object);
        });
    }
    ~LiveObjects() {
        qtHookData[added] = qtHookData[removed] = 0;
        const std::lock_guard guard(_lock);
        _alive.clear();
    }

    static int Count() {
        const auto classes = Classes();
        return std::accumulate(classes.begin(), classes.end(), 0,
                               [](int sum, const auto& row) { return sum + row.second; });
    }
    // how many there are of each class
    static std::map<std::string, int> Classes() {
        const std::lock_guard guard(_lock);
        std::map<std::string, int> classes;
        for (const QObject* object : _alive) {
            if (!qobject_cast<const QThread*>(object))
                ++classes[object->metaObject()->className()];
        }
        return classes;
    }

private:
    static constexpr int added = 3;
    static constexpr int removed = 4;
    static inline Qt::HANDLE _thread;
    static inline std::mutex _lock;
    static inline std::unordered_set<const QObject*> _alive;
};
