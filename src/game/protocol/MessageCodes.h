#pragma once

#include "game/protocol/Envelope.h"

#include <span>
#include <string_view>

// What is known of a message by its code alone.
struct MessageKind {
    int32_t Code = 0;
    std::string_view Name;
    std::optional<QByteArray> (*Text)(const QByteArray& record); // for the log; nothing if it is no such record

    // In ascending order. A code may mean different messages in the two directions.
    static std::span<const MessageKind> Requests();
    static std::span<const MessageKind> Responses();

    // The message for the log, also a composite and one that is unknown.
    static QByteArray RequestText(const Envelope& message);
    static QByteArray ResponseText(const Envelope& message);
};
