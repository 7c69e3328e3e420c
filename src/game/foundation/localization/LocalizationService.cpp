#include "game/foundation/localization/LocalizationService.h"

namespace {

constexpr auto lastSelectedKey = "Last_Selected_Language";

QString KeyOf(const QString& userId) { return userId + '_' + lastSelectedKey; }

} // namespace

LocalizationService::LocalizationService(Prefs& prefs, std::function<void(const QString& code)> select,
                                         Languages otherwise)
    : _prefs(prefs),
      _select(std::move(select)),
      _otherwise(otherwise) {
    SetLanguage(Stored(lastSelectedKey));
}

Languages LocalizationService::Stored(const QString& key) const {
    return LanguagesExtension::FromLanguageCode(_prefs.GetString(key, LanguagesExtension::GetLanguageCode(_otherwise)));
}

void LocalizationService::SetLanguage(Languages language) {
    const auto& offered = LanguagesExtension::AvailableLanguages;
    _current = std::ranges::find(offered, language) == offered.end() ? Languages::English : language;
    const QString code = LanguagesExtension::GetLanguageCode(_current);
    _select(code);
    _prefs.SetString(lastSelectedKey, code);
    if (!_userId.isEmpty())
        _prefs.SetString(KeyOf(_userId), code);
}

Languages LocalizationService::GetSelectedLanguageForUser(const QString& userId) {
    _userId = userId;
    return Stored(KeyOf(userId));
}
