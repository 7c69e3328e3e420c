#include "sdk/core/threading/SingleThreadDispatcher.h"

#include "sdk/core/Guard.h"
#include "sdk/core/Traffic.h"
#include "sdk/core/logging/Log.h"

namespace {

const bool isDispatcherWatched = Traffic::Watch(&SingleThreadDispatcher::IsQuiet);

} // namespace

SingleThreadDispatcher::SingleThreadDispatcher(size_t mostWaiting)
    : _mostWaiting(mostWaiting),
      _thread([this](const std::stop_token& stopped) { Run(stopped); }) {}

SingleThreadDispatcher::~SingleThreadDispatcher() = default;

bool SingleThreadDispatcher::Invoke(std::function<void()> work) {
    if (std::this_thread::get_id() == _thread.get_id()) {
        Guarded("Exception thrown during execution", work);
        return true;
    }
    const std::scoped_lock lock(_lock);
    if (_waiting.size() >= _mostWaiting) {
        Log<SingleThreadDispatcher>::Error("Work was dropped: {0} pieces wait already", _waiting.size());
        return false;
    }
    _waiting.push_back(std::move(work));
    ++_unfinished;
    _changed.notify_all();
    return true;
}

void SingleThreadDispatcher::WaitToFinish() {
    if (std::this_thread::get_id() == _thread.get_id())
        return;
    std::unique_lock lock(_lock);
    _changed.wait(lock, [this] { return _waiting.empty(); });
}

void SingleThreadDispatcher::Run(const std::stop_token& stopped) {
    std::unique_lock lock(_lock);
    while (_changed.wait(lock, stopped, [this] { return !_waiting.empty(); })) {
        const auto work = _waiting.front();
        lock.unlock();
        Guarded("Exception thrown during execution", work);
        lock.lock();
        _waiting.pop_front();
        --_unfinished;
        _changed.notify_all();
    }
}
