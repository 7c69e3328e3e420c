#pragma once

#include "sdk/core/NamedEnum.h"

#include <QLocale>
#include <QStringList>

#include <array>

NAMED_ENUM(Languages, Turkish, English, Arabic, French, German, Dutch)

struct LanguagesExtension {
    static constexpr std::array AvailableLanguages{Languages::Turkish, Languages::English}; // the others have no texts

    static QString GetLanguageCode(Languages language);   // "tr"
    static QString GetLanguageString(Languages language); // "Türkçe"
    static Languages FromLanguageCode(const QString& code);
    static Languages ToAvailableLanguage(QLocale::Language system); // English for one without texts
};

// Texts by key, with their {0}, {1} … filled in, and the player's way of writing numbers.
struct Localization {
    static QString Localized(const char* key, const QStringList& values = {});
    static QString Fill(QString text, const QStringList& values);

    static QLocale CurrentCulture();
    static Languages CurrentLanguage();
    static void SetCurrentLanguage(Languages language);

    // That of the device, whatever the player has chosen. The maker's own pages open in it.
    static Languages DeviceLanguage() { return LanguagesExtension::ToAvailableLanguage(QLocale::system().language()); }
};
