#pragma once

#include "sdk/core/logging/Logger.h"
#include "sdk/core/util/TypeName.h"

// The log of an SDK class, under its name:
//
//     Log<HttpClient>::Warn("Retry {0} of {1}", attempt, most);
//     Log<HttpClient>::Error("The answer makes no sense", std::current_exception());
//
// A line below its level costs next to nothing, and none of its values is turned into text; one that is costly to make
// is passed as a function. An exception without a place in the text is the cause of the line.
template <class Owner> class Log {
public:
    template <class Text, class... V> static void Trace(const Text& text, const V&... values) {
        Write(LogLevel::Trace, text, values...);
    }
    template <class Text, class... V> static void Debug(const Text& text, const V&... values) {
        Write(LogLevel::Debug, text, values...);
    }
    template <class Text, class... V> static void Info(const Text& text, const V&... values) {
        Write(LogLevel::Info, text, values...);
    }
    template <class Text, class... V> static void Warn(const Text& text, const V&... values) {
        Write(LogLevel::Warn, text, values...);
    }
    template <class Text, class... V> static void Error(const Text& text, const V&... values) {
        Write(LogLevel::Error, text, values...);
    }

    template <class Text, class... V> static void Write(LogLevel level, const Text& text, const V&... values) {
        Dresk::Logger& logger = Instance();
        if (logger.IsEnabled(level))
            logger.Write(level, QString(text), {Dresk::LogArgument(values)...});
    }

    static bool IsEnabled(LogLevel level) { return Instance().IsEnabled(level); }

private:
    static Dresk::Logger& Instance() {
        static auto* const logger = new Dresk::Logger(
            QString::fromLatin1(TypeName<Owner>().data(), TypeName<Owner>().size()).replace("::", "."));
        return *logger;
    }
};
