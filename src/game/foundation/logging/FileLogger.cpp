#include "game/foundation/logging/FileLogger.h"

#include <utility>

FileLogger::FileLogger(const LoggerConfig& config)
    : _interval(config.AutoSaveInterval),
      _mostWaiting(config.AutoSaveInterval.count() == 0 ? 1 : config.MaxEntryCount),
      _files(config),
      _writer([this](const std::stop_token& stopped) { WriteBatches(stopped); }) {}

FileLogger::~FileLogger() = default;

void FileLogger::Write(const QByteArray& line) {
    const std::scoped_lock lock(_lock);
    _lines += line;
    _lines += '\n';
    ++_taken;
    if (++_waiting >= _mostWaiting)
        _wakesWriter.notify_one();
}

void FileLogger::Flush() {
    std::unique_lock lock(_lock);
    const uint64_t last = _taken;
    _isUrgent = true;
    _wakesWriter.notify_one();
    _written.wait(lock, [&] { return _done >= last; });
}

QByteArray FileLogger::ReadLogs() {
    Flush();
    const std::scoped_lock lock(_filesLock);
    return _files.Read();
}

void FileLogger::WriteBatches(const std::stop_token& stopped) {
    while (true) {
        std::unique_lock lock(_lock);
        const auto isDue = [this] { return _isUrgent || _waiting >= _mostWaiting; };
        if (_interval.count() > 0)
            _wakesWriter.wait_for(lock, stopped, _interval, isDue);
        else
            _wakesWriter.wait(lock, stopped, isDue);
        const QByteArray batch = std::exchange(_lines, {});
        const uint64_t last = _taken;
        _waiting = 0;
        _isUrgent = false;
        lock.unlock();

        if (!batch.isEmpty()) {
            const std::scoped_lock filesLock(_filesLock);
            _files.Append(batch);
        }

        lock.lock();
        _done = last;
        _written.notify_all();
        if (stopped.stop_requested() && _lines.isEmpty())
            return;
    }
}
