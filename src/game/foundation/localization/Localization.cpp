#include "game/foundation/localization/Localization.h"

#include <QCoreApplication>

namespace {

struct LanguageRow {
    const char* code;
    const char* name;
    QLocale::Language system;
};
constexpr std::array rows{
    LanguageRow{"tr", "Türkçe", QLocale::Turkish}, LanguageRow{"en", "English", QLocale::English},
    LanguageRow{"ar", "العربية", QLocale::Arabic}, LanguageRow{"fr", "Français", QLocale::French},
    LanguageRow{"de", "Deutsch", QLocale::German}, LanguageRow{"nl", "Nederlands", QLocale::Dutch},
};

const LanguageRow* Find(Languages language) {
    const auto index = static_cast<size_t>(language);
    return index < rows.size() ? &rows[index] : nullptr;
}

Languages current = Languages::Turkish;

// For words that run from right to left.
constexpr QChar isolateStart(0x2067);
constexpr QChar isolateEnd(0x2069);

} // namespace

QString LanguagesExtension::GetLanguageCode(Languages language) {
    const LanguageRow* row = Find(language);
    return row ? row->code : "en";
}

QString LanguagesExtension::GetLanguageString(Languages language) {
    const LanguageRow* row = Find(language);
    return row ? QString::fromUtf8(row->name) : "N/A";
}

Languages LanguagesExtension::FromLanguageCode(const QString& code) {
    const auto row =
        std::ranges::find_if(rows, [&](const LanguageRow& each) { return code == QLatin1String(each.code); });
    return row == rows.end() ? Languages::English : static_cast<Languages>(row - rows.begin());
}

Languages LanguagesExtension::ToAvailableLanguage(QLocale::Language system) {
    const auto language =
        std::ranges::find(AvailableLanguages, system, [](Languages each) { return Find(each)->system; });
    return language == AvailableLanguages.end() ? Languages::English : *language;
}

QString Localization::Localized(const char* key, const QStringList& values) { return Fill(qtTrId(key), values); }

// In one pass, so a value that looks like a placeholder stays as it is. A name in Arabic or Hebrew turns only itself
// around, not the sentence that begins with it.
QString Localization::Fill(QString text, const QStringList& values) {
    QString filled;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const int value = i + 2 < text.size() && text[i] == '{' && text[i + 2] == '}' ? text[i + 1].digitValue() : -1;
        if (value < 0 || value >= values.size()) {
            filled += text[i];
            continue;
        }
        filled += values[value].isRightToLeft() ? isolateStart + values[value] + isolateEnd : values[value];
        i += 2;
    }
    return filled;
}

QLocale Localization::CurrentCulture() {
    return current == Languages::Turkish ? QLocale(QLocale::Turkish, QLocale::Turkey)
                                         : QLocale(QLocale::English, QLocale::UnitedStates);
}

Languages Localization::CurrentLanguage() { return current; }
void Localization::SetCurrentLanguage(Languages language) { current = language; }
