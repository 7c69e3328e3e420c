#pragma once

#include "game/foundation/localization/Localization.h"
#include "game/foundation/preferences/Prefs.h"

#include <functional>

// The language that the player has chosen: kept for the device, and for each player who is known on it.
class LocalizationService {
public:
    // `select` brings the texts of a language by its code, such as "tr".
    LocalizationService(Prefs& prefs, std::function<void(const QString& code)> select,
                        Languages otherwise = Localization::DeviceLanguage());

    void SetLanguage(Languages language); // English for one that is not offered
    Languages CurrentLanguage() const { return _current; }

    // What this player chose here before. From now on the player's choices are kept for this player, too.
    Languages GetSelectedLanguageForUser(const QString& userId);

private:
    Languages Stored(const QString& key) const;

    Prefs& _prefs;
    std::function<void(const QString&)> _select;
    Languages _otherwise;
    Languages _current = Languages::English;
    QString _userId;
};
