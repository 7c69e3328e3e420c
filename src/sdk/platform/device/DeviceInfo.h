#pragma once

#include "sdk/core/NamedEnum.h"

#include <QSizeF>
#include <QString>
#include <QVersionNumber>

class Preferences;

NAMED_ENUM(TriState, False, True, Unknown)
NAMED_ENUM(FormFactor, Unknown, Tablet, Phone, Desktop, NoValue)
NAMED_ENUM(Platform, iOS, Android, Amazon, Windows, macOS, Web, Editor, Unknown, NoValue)

// The kind of client, as the maker's services number it.
NAMED_ENUM(ClientId, Unknown = -1, Web = 1, iPhone = 2, AndroidPhone = 3, AndroidTablet = 13, Kindle = 24, iPad = 25,
           PC = 273, MAC = 274, ArmMAC = 275, DotNetCore = 348, WebGLFacebook = 438)

// What is known of the device. What a platform has no word for is "Unknown", 0 or empty; only an identity never is:
// all devices that share one would share an account.
struct DeviceInfo {
    static constexpr auto UnknownValue = "Unknown";

    // Those that stay for the life of the process are read here, once.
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
    QString CPUProcessorName = UnknownValue;
    int32_t CPUNumberOfLogicalCores = 0;
    double DeviceMemoryMB = 0;
    QSizeF ScreenSize; // in pixels; 0 until the window tells it
    double ScreenDpi = 0;
    QString CarrierName = UnknownValue;
    QString GoogleAdvertisingId = UnknownValue;
    TriState AreRemoteNotificationsEnabled = TriState::Unknown;
    TriState IsAdTrackingEnabled = TriState::Unknown;

    // On a phone this is the platform's own; it falls back to the installation's.
    const QString& AndroidId() const { return DeviceUniqueIdentifier; }

    // These change.
    static QString LocaleCode(); // "tr-TR"
    static QString TimeZone();
    static QString ConnectionType();
    static double CurrentMemoryMB();   // of this process
    static double RemainingMemoryMB(); // of the device
};
