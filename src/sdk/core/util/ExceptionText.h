#pragma once

#include <QString>

#include <exception>

// What can be told of a caught exception:
//
//     catch (...) { const ExceptionText text(std::current_exception()); … }
struct ExceptionText {
    ExceptionText() = default;
    explicit ExceptionText(const std::exception_ptr& exception);

    QString ToString() const; // "std::runtime_error: no such room"

    QString Type;
    QString Message;
};

// The name of a type or function as it was written.
QString ReadableName(const char* symbol);
