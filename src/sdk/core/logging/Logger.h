#pragma once

#include "sdk/core/logging/Appender.h"
#include "sdk/core/logging/PrintUtil.h"

#include <array>
#include <atomic>
#include <exception>
#include <initializer_list>

namespace Dresk {

// A value in a log line. It becomes a text only while the line is written.
class LogArgument {
public:
    template <class T>
    explicit LogArgument(const T& value)
        : _value(&value),
          _toText([](const void* any) { return PrintUtil::ConvertToString(*static_cast<const T*>(any)); }) {
        if constexpr (std::is_same_v<T, std::exception_ptr>)
            _exception = value;
    }

    QString Text() const { return _toText(_value); }
    const std::exception_ptr& Exception() const { return _exception; }

private:
    const void* _value;
    QString (*_toText)(const void*);
    std::exception_ptr _exception;
};

// Writes the lines of one class. It lives as long as the process, and is used through `Log`.
class Logger {
public:
    explicit Logger(const QString& name);
    Logger(const Logger&) = delete;
    Logger& operator=(const Logger&) = delete;

    bool IsEnabled(LogLevel level) const {
        return _appenders[static_cast<size_t>(level)].load(std::memory_order_relaxed) != 0;
    }
    void Write(LogLevel level, const QString& message, std::initializer_list<LogArgument> values);

private:
    friend struct Registry;

    const QString _name;
    std::array<std::atomic<uint32_t>, 5> _appenders{}; // for each level the places in the registry, one bit each
};

} // namespace Dresk
