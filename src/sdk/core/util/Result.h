#pragma once

#include "sdk/core/util/StringUtil.h"

#include <memory>

// What is known of a failure, and of the failure behind it.
class ErrorInfo {
public:
    // Without a message it is the error's own name, or else what the cause says.
    template <class E>
    explicit ErrorInfo(const E& error, const QString& message = {}, const std::exception_ptr& exception = {},
                       const ErrorInfo* inner = nullptr)
        : ErrorInfo(StringUtil::ToStringInvariant(error), message, ExceptionText(exception), inner) {}

    const QString& Error() const { return _error; }
    const QString& Message() const { return _message; }
    const ErrorInfo* InnerError() const { return _inner.get(); }

    QString ToString() const;

private:
    ErrorInfo(QString error, const QString& message, const ExceptionText& exception, const ErrorInfo* inner);

    QString _error;
    QString _message;
    QString _exception;
    std::shared_ptr<const ErrorInfo> _inner;
};

// How an operation ended: it succeeded, or there is an error. Nothing in the SDK throws at its caller.
//
//     const Result<StoreError> result = co_await store.Load();
//     if (!result.IsSuccessful())
//         Log<Shop>::Warn("No prices: {0}", result.Info());
//
// With a second type a success carries a value: Result<StoreError, Catalogue>.
template <class E, class Value = void> class [[nodiscard]] Result;

template <class E> class [[nodiscard]] Result<E, void> {
public:
    static Result Success() { return Result(); }
    static Result Failure(E error, const QString& message = {}, const std::exception_ptr& exception = {},
                          const ErrorInfo* inner = nullptr) {
        Result result;
        result._error = error;
        result._info = std::make_shared<ErrorInfo>(error, message, exception, inner);
        return result;
    }

    bool IsSuccessful() const { return !_info; }
    E Error() const { return _error; } // E() after a success
    const ErrorInfo& Info() const {    // of a failure
        Q_ASSERT(_info);
        return *_info;
    }

    QString ToString() const { return _info ? "Error: " + _info->ToString() : "Success"; }

protected:
    Result() = default;

private:
    E _error{};
    std::shared_ptr<const ErrorInfo> _info;
};

template <class E, class T> class [[nodiscard]] Result : public Result<E> {
public:
    static Result Success(T value) {
        Result result{Result<E>::Success()};
        result._value = std::move(value);
        return result;
    }
    static Result Failure(E error, const QString& message = {}, const std::exception_ptr& exception = {},
                          const ErrorInfo* inner = nullptr) {
        return Result{Result<E>::Failure(error, message, exception, inner)};
    }

    const T& Value() const { return _value; } // T() after a failure

private:
    explicit Result(const Result<E>& outcome) : Result<E>(outcome) {}

    T _value{};
};
