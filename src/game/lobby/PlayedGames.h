#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "sdk/core/threading/TimeUtil.h"

// How many games the player has begun within a day of the first one. Offers and the question for a rating go by it.
struct PlayedGames {
    static constexpr const char* firstTimeKey = "FirstPlayedGameTimeInTodayKey";
    static constexpr const char* countKey = "PlayedGameCountInTodayKey";

    static int32_t Count(const Prefs& prefs) { return prefs.GetInt(countKey); }

    static void AddOne(Prefs& prefs) {
        constexpr int64_t day = 24 * 60 * 60;
        if (prefs.GetLong(firstTimeKey) == 0)
            prefs.SetLong(firstTimeKey, TimeUtil::CurrentTimestamp());
        if (TimeUtil::RestOf(prefs.GetLong(firstTimeKey) + day, day) == 0) {
            prefs.DeleteKey(firstTimeKey);
            prefs.DeleteKey(countKey);
        }
        prefs.SetInt(countKey, Count(prefs) + 1);
    }
};
