#pragma once

#include "game/Client.h"

// The code of a table among friends. Whoever knows it may sit down there, so it never gets into a log or a report.
struct TableCode {
    static QString InPairs(int64_t code); // "12 34", easier to read out to a friend
    static void Share(Client& client, int64_t code);
};
