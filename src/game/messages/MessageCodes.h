#pragma once

#include "game/messages/Envelope.h"

#include <memory>
#include <span>
#include <string_view>

// What is known of a message by its code alone.
struct MessageKind {
    int32_t Code = 0;
    std::string_view Name;
    std::shared_ptr<const void> (*Read)(const QByteArray& record); // nothing if it is no such record
    QByteArray (*Text)(const void* message);                       // of what was read, for the log

    // In ascending order. A code may mean different messages in the two directions.
    static std::span<const MessageKind> Requests();
    static std::span<const MessageKind> Responses();

    static const MessageKind* Response(int32_t code); // nothing if there is none

    static QByteArray RequestText(const Envelope& request); // for the log, also of a composite
};
