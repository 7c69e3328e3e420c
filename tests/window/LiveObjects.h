#pragma once

#include <QObject>

#include <atomic>

extern quintptr Q_CORE_EXPORT qtHookData[]; // where tools hook into Qt

// Counts all objects of Qt while it lives.
class LiveObjects {
public:
    LiveObjects() {
        qtHookData[added] = reinterpret_cast<quintptr>(+[](QObject*) { ++_count; });
        qtHookData[removed] = reinterpret_cast<quintptr>(+[](QObject*) { --_count; });
    }
    ~LiveObjects() { qtHookData[added] = qtHookData[removed] = 0; }
    static int Count() { return _count; }

private:
    static constexpr int added = 3;
    static constexpr int removed = 4;
    static inline std::atomic<int> _count;
};
