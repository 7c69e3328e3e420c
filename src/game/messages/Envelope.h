#pragma once

#include "sdk/core/Record.h"

#include <QByteArray>

#include <vector>

// A message that the client can hear. This function is defined only for those that AllMessages.h lists: another one
// does not link.
template <class Message> struct Listed {
    static int32_t Code();
};

// A message on its way: its code, which stands on the wire as text, and its packed record.
struct Envelope {
    static constexpr int32_t CompositeCode = 4999;

    int32_t Code = 0;
    QByteArray Record; // empty in a message that carries none

    template <class Message> static Envelope Of(const Message& message) {
        return {Message::Code, RecordCodec<Message>::Pack(message)};
    }

    QByteArray Pack() const;
    static std::optional<Envelope> Unpack(const QByteArray& body); // nothing if the bytes are no message
    QByteArray Json() const;                                       // its values without their names, for the log

    // Several messages that travel as one, in their order.
    static Envelope CompositeRequest(const std::vector<Envelope>& requests);
    static Envelope CompositeResponse(int64_t time, const std::vector<Envelope>& responses);

    // What a composite from either side holds. Entries that are no messages are left out, and a composite in a
    // composite is none.
    std::vector<Envelope> Inner() const;
};
