#pragma once

#include <QRegularExpression>

// Whether a text can be an address to which support answers.
inline bool ValidateEmail(const QString& text) {
    constexpr int shortest = 5;
    static const QRegularExpression pattern(
        R"(^(([\w-]+\.)+[\w-]+|([a-zA-Z]{1}|[\w-]{2,}))@)"
        R"(((([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.)"
        R"(([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])){1}|)"
        R"(([a-zA-Z]+[\w-]+\.)+[a-zA-Z]{2,4})\z)",
        QRegularExpression::UseUnicodePropertiesOption);
    return text.size() >= shortest && pattern.match(text).hasMatch();
}
