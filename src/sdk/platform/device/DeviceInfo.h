#pragma once

#include "sdk/platform/device/DeviceTypes.h"

#include <QLocale>
#include <QRectF>
#include <QStringList>
#include <QVersionNumber>

#include <vector>

class Preferences;

// What is known of the device. What a platform has no word for is "Unknown", 0 or empty; only an identity never is:
// all devices that share one would share an account.
struct DeviceInfo {
    static constexpr auto UnknownValue = "Unknown";

    // What stays the same for the life of the process is read here, once.
    DeviceInfo(Preferences& preferences, const QString& applicationName, const QString& applicationVersion);

    QString PersistentDataPath;
    QString DeviceUniqueIdentifier; // of this installation
    QString UserAgent;
    QString DeviceName;
    QString DeviceModel = UnknownValue;
    QString Manufacturer = UnknownValue;
    QString OperatingSystem;
    QVersionNumber OperatingSystemVersion;
    ::FormFactor FormFactor = ::FormFactor::Desktop;
    ::Platform Platform = ::Platform::Android; // what the services expect of this build
    ::ClientId ClientId = ::ClientId::AndroidPhone;
    QString CPUArchitectureName;
    QString CPUProcessorName;
    QString CPUManufacturerName;
    int32_t CPUMaxClockSpeedInMhz = 0;
    int32_t CPUNumberOfPhysicalCores = 0;
    int32_t CPUNumberOfLogicalCores = 0;
    double DeviceMemoryMB = 0;
    std::vector<PhysicalMemoryInfo> PhysicalMemoryInfos;

    // Only a program with a window knows these: see `DescribeDevice`. Sizes are in pixels.
    int32_t DisplayCount = 0;
    QSizeF VirtualScreenSize{0, 0}; // of all displays together
    QSizeF MainDisplaySize{0, 0};
    QSizeF MainDisplayPhysicalSize{0, 0}; // in inches
    QRectF MainDisplayNotchFrame;
    double MainDisplayDpi = 0;
    int32_t MainDisplayRefreshRate = 0;
    std::vector<DeviceControllerInfo> DeviceControllerInfos;
    QString GraphicsApiName = UnknownValue;
    QStringList AudioDevices;
    QString AudioPrimaryInputDevice = UnknownValue;
    QString AudioPrimaryOutputDevice = UnknownValue;
    QString AudioPrimaryOutputChannels = UnknownValue;

    // No platform interface tells these yet.
    ::GPUArchitecture GPUArchitecture = ::GPUArchitecture::Unknown;
    ::GPUMemoryType GPUMemoryType = ::GPUMemoryType::Unknown;
    int32_t GPUMemorySize = 0;
    QString GPUManufacturer = UnknownValue;
    QString GPUName = UnknownValue;
    QString GPUDriverVersion = UnknownValue;
    QString GPUDriverList = UnknownValue;
    QString GraphicsApiVersion = UnknownValue;
    QString GraphicsApiFeatureLevel = UnknownValue;
    QString CarrierName = UnknownValue;
    QString GoogleAdvertisingId = UnknownValue;
    QString GoogleAppSetId = UnknownValue;
    TriState AreRemoteNotificationsEnabled = TriState::Unknown;
    TriState AreNotificationsDisplayed = TriState::Unknown;
    TriState IsAdTrackingEnabled = TriState::Unknown;

    // On a phone this is the platform's own; it falls back to the installation's.
    const QString& AndroidId() const { return DeviceUniqueIdentifier; }

    // What may change is read at each call.
    static QString LocaleCode(const QLocale& system = QLocale::system()); // "tr-TR"
    static QString PreferredLanguage() { return LocaleCode(); }
    static QString TimeZone();
    static QString ConnectionType();
    static double CurrentMemoryMB();   // of this process
    static double RemainingMemoryMB(); // of the device
    static ::MemoryUtilizationInfo MemoryUtilizationInfo();
    static std::vector<DeviceStorageInfo> DeviceStorageInfos();
    static int32_t DeviceBatteryLevelPercentage(); // 0 without a battery
    static BatteryChargingStatus DeviceBatteryChargingStatus();
    static PowerMode DevicePowerMode();
    static double TemperatureInCelsius(); // 0 if nothing measures it
    static ::ThermalState ThermalState() { return ::ThermalState::Unknown; }
};
