#pragma once

#include "sdk/core/logging/Logger.h"
#include "sdk/core/util/StringUtil.h"
#include "sdk/core/util/TypeName.h"

// The log of an SDK class, under its name:
//
//     Log<HttpClient>::Warn("Retry {0} of {1}", attempt, most);
//     Log<HttpClient>::Error("The answer makes no sense", std::current_exception());
//
// A line below its level costs next to nothing, and none of its values is turned into text. An exception without a
// place in the text is the cause of the line.
template <class Owner> class Log {
public:
    template <class... V> static void Trace(const char* text, const V&... values) {
        Write(LogLevel::Trace, text, values...);
    }
    template <class... V> static void Debug(const char* text, const V&... values) {
        Write(LogLevel::Debug, text, values...);
    }
    template <class... V> static void Info(const char* text, const V&... values) {
        Write(LogLevel::Info, text, values...);
    }
    template <class... V> static void Warn(const char* text, const V&... values) {
        Write(LogLevel::Warn, text, values...);
    }
    template <class... V> static void Error(const char* text, const V&... values) {
        Write(LogLevel::Error, text, values...);
    }

    static bool IsEnabled(LogLevel level) { return Instance().IsEnabled(level); }

private:
    static Dresk::Logger& Instance() {
        static auto* const logger = new Dresk::Logger(
            QString::fromLatin1(TypeName<Owner>().data(), TypeName<Owner>().size()).replace("::", "."));
        return *logger;
    }

    template <class... V> static void Write(LogLevel level, const char* text, const V&... values) {
        Dresk::Logger& logger = Instance();
        if (!logger.IsEnabled(level))
            return;
        const QString message = QString::fromUtf8(text);
        if constexpr (sizeof...(V) == 0) {
            logger.Write(level, message, nullptr);
        } else {
            std::exception_ptr cause;
            size_t place = 0;
            (TakeCause(message, place++, values, cause), ...);
            logger.Write(level, StringUtil::Format(message, values...), cause);
        }
    }

    template <class V>
    static void TakeCause(const QString& message, size_t place, const V& value, std::exception_ptr& cause) {
        if constexpr (std::is_same_v<V, std::exception_ptr>) {
            if (!message.contains('{' + QString::number(place) + '}'))
                cause = value;
        }
    }
};
