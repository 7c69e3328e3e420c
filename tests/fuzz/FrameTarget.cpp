#include "fuzz/FuzzTarget.h"
#include "game/connection/MsgPackParser.h"

namespace {

QByteArrayList Read(MsgPackParser& parser, const QByteArray& bytes) {
    QByteArrayList bodies;
    parser.Add(bytes);
    while (const auto body = parser.Next())
        bodies << *body;
    return bodies;
}

} // namespace

// The network cuts the stream wherever it likes.
FUZZ_TARGET(Frames, QByteArray::fromHex("0000000792a43139393890"), QByteArray::fromHex("00000000000000029090000000")) {
    MsgPackParser whole;
    MsgPackParser pieces;
    const qsizetype cut = input.isEmpty() ? 0 : static_cast<uint8_t>(input.back()) % input.size();
    const QByteArrayList bodies = Read(pieces, input.first(cut)) + Read(pieces, input.sliced(cut));
    if (bodies != Read(whole, input) || whole.IsLost() != pieces.IsLost())
        qFatal("The messages depend on how their bytes arrive");
}
