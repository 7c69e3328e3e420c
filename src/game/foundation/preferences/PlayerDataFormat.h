#pragma once

#include "game/foundation/preferences/StoredValue.h"

#include <QByteArray>

// The content of "playerData.dot": a dictionary in the binary object-graph format that MS-NRBF describes. Types are
// matched by their names without library and version, members by name.
struct PlayerDataFormat {
    static QByteArray Write(const StoredValues& values);

    // Throws std::runtime_error if the bytes hold anything else.
    static StoredValues Read(const QByteArray& bytes);
};
