#pragma once

#include "sdk/core/Record.h"

#include <QDateTime>
#include <QString>

#include <algorithm>

// What the client and the game server tell each other. A request and a response are records with a code:
//
//     struct DrawTileRequest {
//         static constexpr int32_t Code = 4005;
//
//         int32_t From = 0;
//
//         template <class Visitor> void Fields(Visitor& visit) { visit("From", From); }
//     };
//
// The code stands in the envelope, never in the record.

// The server tells dates as seconds from the moment at which a record is read. A number that no date can hold is cut.
constexpr int64_t WithinACentury(int64_t seconds) {
    constexpr int64_t century = 100LL * 365 * 24 * 60 * 60;
    return std::clamp(seconds, -century, century);
}

// Every response begins with these two.
struct GameResponse {
    int64_t Time = 0; // of the server, in milliseconds
    int32_t ErrorCode = 0;

    bool Success() const { return ErrorCode == 0; }

    template <class Visitor> void Fields(Visitor& visit) {
        visit("Time", Time);
        visit("ErrorCode", ErrorCode);
    }
};
