#pragma once

#include "standin/AccountStore.h"

// Friends by the thousand, to see what a long list costs. They have no accounts, and are gone with this run.
struct Crowd {
    static constexpr int64_t First = -800'001; // from there downwards
    static constexpr int64_t Size = 2'000;

    static bool Has(int64_t id) { return id <= First && id > First - Size; }
    static bool IsOnline(int64_t id) { return id % 3 == 0; }
    static Account Member(int64_t id);
};
