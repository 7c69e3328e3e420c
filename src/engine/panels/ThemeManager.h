#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

class WebService;

NAMED_ENUM(ThemeType, Default, Ramadan, Summer, SpinWheel, Autumn, Winter, Valentine)

// The season that the server has chosen. What is dressed for it, a panel, a table object or a piece of music, bears the
// name of the plain one with the season behind it: LobbyPanel and LobbyPanelWinterTheme. So do pictures: felt-green and
// felt-green-winter.
class ThemeManager : public Single<ThemeManager> {
public:
    ThemeType CurrentTheme() const { return _theme; }
    void SetTheme(int32_t number);    // an unknown number means no season
    Task<void> Init(WebService* web); // asks the server; without an answer in time the theme stays

    // The plain name if the season has none of its own.
    template <class Name> Name ConvertToTheme(Name plain) const {
        if (_theme == ThemeType::Default)
            return plain;
        return ValueNamed<Name>(NameOf(plain) + NameOf(_theme) + "Theme").value_or(plain);
    }

private:
    ThemeType _theme = ThemeType::Default;

public:
    Lifetime lifetime;
};
