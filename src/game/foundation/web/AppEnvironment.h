#pragma once

#include "game/foundation/ServerSettings.h"
#include "game/foundation/preferences/Prefs.h"

// Which back end a tester has chosen. It is kept only to be shown; each start begins with the production. No build uses
// it yet: it is there for a testers' page that changes the back end.
struct AppEnvironment {
    static QString StateKey(Environment environment) {
        return environment == Environment::Dev ? "DEV" : environment == Environment::Production ? "PROD" : "TEST";
    }
    static Environment NextState(Environment environment) { // Dev, Test, Production, and from the start
        return environment == Environment::Production ? Environment::Dev
               : environment == Environment::Test     ? Environment::Production
                                                      : Environment::Test;
    }

    static void SaveState(Prefs& prefs, Environment environment) { prefs.SetString(savedKey, StateKey(environment)); }
    static std::optional<Environment> GetSavedEnvironmentState(const Prefs& prefs) {
        for (const Environment each : {Environment::Dev, Environment::Test, Environment::Production}) {
            if (prefs.GetString(savedKey) == StateKey(each))
                return each;
        }
        return std::nullopt;
    }

private:
    static constexpr auto savedKey = "SavedServerState";
};
