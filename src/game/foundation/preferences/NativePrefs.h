#pragma once

#include "game/foundation/preferences/Prefs.h"

#include <functional>

// What players of the older native edition have seen and who they are. Only a phone can have it; elsewhere nothing is
// there and nothing is taken over.
struct NativePrefs {
    std::function<bool(const QString& key)> GetBool = [](const QString&) { return false; };
    std::function<QString(const QString& key)> GetString = [](const QString&) { return QString(); };

    // On the first start of each newer build: copies what the preferences do not know yet.
    void MapTo(Prefs& prefs, int buildNumber) const;
};
