#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(DeviceInfo, KeepsOneIdentityForTheInstallation) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("device.json");
    QString first;
    {
        Preferences preferences(path);
        const DeviceInfo device(preferences, "okey", "1.0");
        first = device.DeviceUniqueIdentifier;
        EXPECT_EQ(first.size(), 36);
        EXPECT_EQ(device.AndroidId(), first) << "never \"Unknown\": all such devices would share an account";
        EXPECT_TRUE(device.UserAgent.startsWith("okey/1.0 @Linux; U; "));
    }
    Preferences preferences(path);
    EXPECT_EQ(DeviceInfo(preferences, "okey", "1.0").DeviceUniqueIdentifier, first);

    Preferences locked(folder.filePath("device.json/no-folder")); // cannot be written
    EXPECT_EQ(DeviceInfo(locked, "", "").DeviceUniqueIdentifier, DeviceInfo(locked, "", "").DeviceUniqueIdentifier);
    EXPECT_EQ(TakeLog().size(), 1);
}

TEST(DeviceInfo, NamesLanguageAndRegion) {
    for (const auto& [locale, code] : {std::pair(QLocale("tr_TR"), "tr-TR"),
                                       {QLocale("en_GB"), "en-GB"},
                                       {QLocale("zh_Hant_TW"), "zh-TW"},
                                       {QLocale::c(), "en-US"}})
        EXPECT_EQ(DeviceInfo::LocaleCode(locale), code);
}

TEST(DeviceInfo, KnowsWhatThisSystemTells) {
    Preferences preferences;
    const DeviceInfo device(preferences, "okey", "1.0");
    EXPECT_GT(device.DeviceMemoryMB, 100);
    EXPECT_GT(device.CPUNumberOfLogicalCores, 0);
    const MemoryUtilizationInfo memory = DeviceInfo::MemoryUtilizationInfo();
    EXPECT_GT(memory.TotalUsedMemory, 0);
    EXPECT_GE(memory.TotalReservedMemory, memory.TotalUsedMemory);
    EXPECT_LT(DeviceInfo::RemainingMemoryMB(), device.DeviceMemoryMB);
    const auto storages = DeviceInfo::DeviceStorageInfos();
    ASSERT_EQ(storages.size(), 1);
    EXPECT_GT(storages[0].TotalSizeInBytes, storages[0].RemainingSizeInBytes);
    EXPECT_FALSE(DeviceInfo::PreferredLanguage().isEmpty());
}
