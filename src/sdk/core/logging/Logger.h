#pragma once

#include "sdk/core/logging/Appender.h"

#include <array>
#include <atomic>
#include <exception>

namespace Dresk {

// Writes the lines of one class. It lives as long as the process, and is used through `Log`.
class Logger {
public:
    explicit Logger(const QString& name);
    Logger(const Logger&) = delete;
    Logger& operator=(const Logger&) = delete;

    bool IsEnabled(LogLevel level) const {
        return _appenders[static_cast<size_t>(level)].load(std::memory_order_relaxed) != 0;
    }
    void Write(LogLevel level, const QString& message, const std::exception_ptr& exception);

private:
    friend struct Registry;

    const QString _name;
    std::array<std::atomic<uint32_t>, 5> _appenders{}; // for each level the places in the registry, one bit each
};

} // namespace Dresk
