#pragma once

#include <QByteArray>

#include <optional>

// Cuts the stream of bytes into messages, however they arrive: each has its length before it, in four bytes, the
// highest first.
class MsgPackParser {
public:
    static QByteArray Frame(const QByteArray& body);

    void Add(const QByteArray& bytes);
    std::optional<QByteArray> Next(); // the body of the next message that is complete

    // A length that cannot be right: nothing after it can be read.
    bool IsLost() const { return _isLost; }

private:
    QByteArray _bytes;
    qsizetype _start = 0; // of what was not taken yet
    bool _isLost = false;
};
