#pragma once

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(ThemeType, Default, Ramadan, Summer, SpinWheel, Autumn, Winter, Valentine)

// The season that the server has chosen. What is dressed for it, a panel, a table object or a piece of music, bears the
// name of the plain one with the season behind it: LobbyPanel and LobbyPanelWinterTheme.
class ThemeManager {
public:
    ThemeType CurrentTheme() const { return _theme; }
    void SetTheme(int32_t number) {
        const bool isKnown = number >= 0 && number < static_cast<int32_t>(EnumNames(ThemeType()).size());
        _theme = isKnown ? static_cast<ThemeType>(number) : ThemeType::Default;
    }

    // The plain one if the season has none of its own.
    template <class Name> Name ConvertToTheme(Name plain) const {
        if (_theme == ThemeType::Default)
            return plain;
        static constexpr auto names = EnumNames(Name());
        const std::string themed = (NameOf(plain) + NameOf(_theme) + "Theme").toStdString();
        const auto found = std::ranges::find(names, themed, &EnumName::name);
        return found == names.end() ? plain : static_cast<Name>(found->value);
    }

private:
    ThemeType _theme = ThemeType::Default;
};
