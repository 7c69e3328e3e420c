#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

// A thread of its own for work that must not hold up the game: files, pictures. The work runs one after another, in the
// order in which it came. What it has to tell the main thread it posts there (`FrameClock::Post`).
class SingleThreadDispatcher {
public:
    explicit SingleThreadDispatcher(size_t mostWaiting = 1000);
    SingleThreadDispatcher(const SingleThreadDispatcher&) = delete;
    SingleThreadDispatcher& operator=(const SingleThreadDispatcher&) = delete;
    ~SingleThreadDispatcher(); // finishes all that was accepted

    // From any thread. False, with a line in the log, if too much is waiting already. Work that comes from the thread
    // itself runs at once.
    bool Invoke(std::function<void()> work);

    void WaitToFinish(); // returns at once on the thread itself

    static bool IsQuiet() { return _unfinished == 0; } // all of them

private:
    void Run(const std::stop_token& stopped);

    static inline std::atomic<int> _unfinished = 0;

    const size_t _mostWaiting;
    std::mutex _lock;
    std::condition_variable_any _changed;
    std::deque<std::function<void()>> _waiting; // the first one runs
    std::jthread _thread;
};
