#pragma once

#include "sdk/core/util/StringUtil.h"

#include <functional>

// How a soft check ended: true, or a text that tells what is wrong.
class PreconditionsResult {
public:
    PreconditionsResult() = default;
    explicit PreconditionsResult(const QString& errorMessage) : _errorMessage(errorMessage) {}

    operator bool() const { return !_errorMessage; }
    QString ErrorMessage() const { return _errorMessage.value_or(QString()); }

private:
    std::optional<QString> _errorMessage;
};

// What the operations of the SDK ask of their callers. A failed check throws nothing: it is logged, and the operation
// does nothing or answers with an error.
//
//     if (!Preconditions::True(!_isDisposed, "disposed"))
//         return;
//
// A message may take values: Preconditions::True(count < most, "{0} seats", count).
class Preconditions {
public:
    template <class... M> static PreconditionsResult True(bool statement, const M&... message) {
        return CheckForFailure(statement, "Statement is not true.", message...);
    }
    template <class... M> static PreconditionsResult False(bool statement, const M&... message) {
        return CheckForFailure(!statement, "Statement is not false.", message...);
    }
    template <class T, class... M> static PreconditionsResult Null(const T& object, const M&... message) {
        return CheckForFailure(!object, "Object is not null when it's supposed to be null.", message...);
    }
    template <class T, class... M> static PreconditionsResult NotNull(const T& object, const M&... message) {
        return CheckForFailure(static_cast<bool>(object), "Object is null when it's supposed to be not null.",
                               message...);
    }
    template <class... M> static PreconditionsResult NullOrEmpty(const QString& text, const M&... message) {
        return CheckForFailure(text.isEmpty(), "String is not null or empty when it's supposed to be null or empty.",
                               message...);
    }
    template <class... M> static PreconditionsResult NotNullOrEmpty(const QString& text, const M&... message) {
        return CheckForFailure(!text.isEmpty(), "String is null or empty when it's supposed to be not null or empty.",
                               message...);
    }

    // For checks with a text of their own.
    template <class... M>
    static PreconditionsResult CheckForFailure(bool isFine, const char* defaultText, const M&... message) {
        return isFine ? PreconditionsResult() : LogFailure(defaultText, Text(message...));
    }

    // Hears every failure, on the thread of the check.
    static void EnablePreconditionFailCallback(std::function<void(const QString&)> callback);
    static void DisablePreconditionFailCallback() { EnablePreconditionFailCallback(nullptr); }

private:
    static QString Text() { return {}; }
    static QString Text(const QString& message) { return message; }
    template <class... Values> static QString Text(const QString& message, const Values&... values) {
        return StringUtil::Format(message, values...);
    }

    static PreconditionsResult LogFailure(const char* defaultText, const QString& message);
};
