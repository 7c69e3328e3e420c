#include "game/player/PelloraDeviceInfo.h"

#include "game/foundation/localization/Localization.h"
#include "game/messages/LoginMessages.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(PelloraDeviceInfo, KnowsATabletByItsSize) {
    Preferences preferences;
    DeviceInfo device(preferences, "okey", "1.0.0");
    const auto isTablet = [&](double width, double height, double dpi) {
        device.MainDisplaySize = {width, height};
        device.MainDisplayDpi = dpi;
        return PelloraDeviceInfo::IsTablet(device);
    };
    EXPECT_FALSE(isTablet(1080, 1920, 480));
    EXPECT_TRUE(isTablet(1600, 2560, 320));
    EXPECT_FALSE(isTablet(650, 0, 100)) << "just as large as the largest phone";
    EXPECT_TRUE(isTablet(1080, 1920, 0));
    EXPECT_FALSE(isTablet(0, 0, 0)) << "nothing is known yet";
}

TEST(PelloraDeviceInfo, SpeaksOneOfTwoLanguages) {
    for (const auto& [system, code] :
         {std::pair("tr-TR", "tr"), {"TR-tr", "tr"}, {"tr", "tr"}, {"TR", "en"}, {"trv-TW", "en"}, {"de", "en"}})
        EXPECT_EQ(PelloraDeviceInfo::LocaleCode(system), code) << system;
    EXPECT_EQ(DeviceTypeExtensions::StrValue(DeviceType::Iphone), "iphone");
    EXPECT_EQ(DeviceTypeExtensions::StrValue(DeviceType::Unknown), "");
    EXPECT_EQ(DeviceTypeExtensions::StrValue(DeviceType(5)), "");
}

TEST(LegalLinks, OpenInThePlayersLanguage) {
    const Languages before = Localization::CurrentLanguage();
    Localization::SetCurrentLanguage(Languages::Turkish);
    EXPECT_EQ(LegalLinks::Pp("https://site.example/"), "https://site.example/tr/privacy/policy");
    Localization::SetCurrentLanguage(Languages::English);
    EXPECT_EQ(LegalLinks::Tos("https://site.example/"), "https://site.example/en/legal/terms-of-service");
    Localization::SetCurrentLanguage(before);
}
