#pragma once

#include <QLocale>
#include <QStringList>

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(Languages, Turkish, English, Arabic, French, German, Dutch)

struct LanguagesExtension {
    static QString GetLanguageCode(Languages language);   // "tr"
    static QString GetLanguageString(Languages language); // "Türkçe"
    static Languages FromLanguageCode(const QString& code);
    static Languages ToAvailableLanguage(QLocale::Language system); // only Turkish and English are offered
};

// Texts by key, with their {0}, {1} … filled in, and the player's way of writing numbers.
struct Localization {
    static QString Localized(const char* key, const QStringList& values = {});
    static QString Fill(QString text, const QStringList& values);

    static QLocale CurrentCulture();
    static Languages CurrentLanguage();
    static void SetCurrentLanguage(Languages language);
};
