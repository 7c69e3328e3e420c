#include "game/foundation/localization/LocalizationService.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(LocalizationServiceTest, TheChoiceIsKeptForTheDeviceAndForThePlayer) {
    Prefs prefs("");
    QStringList selected;
    const auto select = [&selected](const QString& code) { selected += code; };
    LocalizationService first(prefs, select, Languages::Turkish);
    EXPECT_EQ(first.GetSelectedLanguageForUser("-7"), Languages::Turkish);
    first.SetLanguage(Languages::German); // has no texts
    EXPECT_EQ(selected, (QStringList{"tr", "en"}));

    LocalizationService next(prefs, select, Languages::Turkish);
    EXPECT_EQ(next.CurrentLanguage(), Languages::English);
    next.SetLanguage(Languages::Turkish);
    EXPECT_EQ(next.GetSelectedLanguageForUser("-7"), Languages::English) << "this player was not there yet";
    EXPECT_EQ(next.GetSelectedLanguageForUser("8"), Languages::Turkish);

    prefs.SetString("Last_Selected_Language", "xx");
    EXPECT_EQ(LocalizationService(prefs, select, Languages::Turkish).CurrentLanguage(), Languages::English);
}

TEST(Localization, ADeviceGetsTheTextsOfItsOwnLanguage) {
    for (const auto& [system, language] : {std::pair(QLocale::Turkish, Languages::Turkish),
                                           {QLocale::English, Languages::English},
                                           {QLocale::German, Languages::English}})
        EXPECT_EQ(LanguagesExtension::ToAvailableLanguage(system), language) << NameOf(language).toStdString();
    QStringList all;
    for (const Languages language : {Languages::Turkish, Languages::English, Languages::Arabic, Languages::French,
                                     Languages::German, Languages::Dutch}) {
        const QString code = LanguagesExtension::GetLanguageCode(language);
        EXPECT_EQ(LanguagesExtension::FromLanguageCode(code), language);
        all += code + ' ' + LanguagesExtension::GetLanguageString(language);
    }
    EXPECT_EQ(all,
              QStringList({"tr Türkçe", "en English", "ar العربية", "fr Français", "de Deutsch", "nl Nederlands"}));
}

TEST(Localization, ASentenceKeepsItsDirectionWhateverItsNamesAre) {
    EXPECT_EQ(Localization::Fill("{1}: {0}", {"{1}", "Ece"}), "Ece: {1}");
    EXPECT_FALSE(Localization::Fill("{0} opened with {1}.", {"محمد", "119"}).isRightToLeft());
}
