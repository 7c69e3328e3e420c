#pragma once

#include "game/Client.h"

// The code of a table among friends: whoever knows it may sit down there, so it stands in no log and no report.
struct TableCode {
    static QString InPairs(int64_t code); // as it is easily told to a friend: "12 34"
    static void Share(Client& client, int64_t code);
};
