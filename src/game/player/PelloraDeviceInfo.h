#pragma once

#include "sdk/platform/device/DeviceInfo.h"

// The kinds of devices, as the game server counts them.
NAMED_ENUM(DeviceType, Unknown, Android, Iphone, Ipad, Web)

struct DeviceTypeExtensions {
    static QString StrValue(DeviceType type); // as the web service spells it
};

// What the servers and the screens want to know of the device, in the game's own terms.
struct PelloraDeviceInfo {
    static constexpr ::DeviceType DeviceType = ::DeviceType::Android;

    static QString ConnectionType(const DeviceInfo& device);
    static QString LocaleCode(const QString& system = DeviceInfo::LocaleCode()); // "tr" or "en"
    static QString LanguageCode();                                               // of the texts the device would get
    static bool IsTablet(const DeviceInfo& device);
};
