#pragma once

#include "sdk/core/json/JsonValue.h"

#include <QByteArray>

#include <string_view>

// JSON in one call. Reading forgives what peers get wrong: commas may be missing or repeated, and what follows the
// first value is not looked at.
class Json {
public:
    // Null for malformed text, and for text that is nested too deeply.
    static JsonValue Deserialize(const QByteArray& text);
    static JsonObject Object(const QByteArray& text); // an empty one if it is none

    static QByteArray Serialize(const JsonValue& value); // all of it ASCII
    static QByteArray SerializeHumanReadable(const JsonValue& value);

    static std::optional<QString> ReadText(std::string_view literal); // in quotes; nothing for a broken escape
    static void AppendText(QByteArray& to, QStringView text);         // in quotes
    static void AppendNumber(QByteArray& to, double number);          // null for what JSON has no word for
};
