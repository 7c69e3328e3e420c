#pragma once

#include "game/connection/MsgPackParser.h"
#include "game/messages/Envelope.h"
#include "sdk/core/Event.h"

#include <QScopedPointer>
#include <QTcpSocket>

// One end of a connection between client and game server.
//
// Pitfall: it must outlive its own handlers, so its owner goes by `Retire`.
class MessageSocket {
public:
    explicit MessageSocket(QTcpSocket* socket);
    MessageSocket(const MessageSocket&) = delete;
    MessageSocket& operator=(const MessageSocket&) = delete;
    ~MessageSocket();

    bool Send(const Envelope& message); // false if the connection is gone

    Event<> opened;
    Event<> heard; // any bytes: the peer lives
    Event<Envelope> received;
    Event<> lost; // or never opened

    QTcpSocket& Socket() { return *_socket; }

    // True when all that was sent between the ends in this process has been read. The clock of a test stands still
    // until then, so an answer always arrives in the frame of its question.
    static bool IsQuiet();

private:
    void Read();
    void Close();
    bool HasReadAllOf(const MessageSocket& sender) const;

    static inline std::vector<const MessageSocket*> _openEnds;

    QScopedPointer<QTcpSocket, QScopedPointerDeleteLater> _socket;
    MsgPackParser _parser;
    int64_t _sentBytes = 0;
    int64_t _readBytes = 0;
};
