#include "game/player/PelloraDeviceInfo.h"

#include "game/foundation/localization/Localization.h"

#include <cmath>

QString DeviceTypeExtensions::StrValue(DeviceType type) {
    const bool isKnown = type >= DeviceType::Android && type <= DeviceType::Web;
    return isKnown ? NameOf(type).toLower() : "";
}

QString PelloraDeviceInfo::ConnectionType(const DeviceInfo& device) {
    return QString("NETWORK(%1),CARRIER(%2)").arg(DeviceInfo::ConnectionType(), device.CarrierName);
}

QString PelloraDeviceInfo::LocaleCode(const QString& system) {
    const qsizetype end = system.indexOf('-');
    const QString language = end < 0 ? system : system.first(end).toLower();
    return language == "tr" ? "tr" : "en";
}

QString PelloraDeviceInfo::LanguageCode() {
    return LanguagesExtension::GetLanguageCode(LanguagesExtension::ToAvailableLanguage(QLocale::system().language()));
}

bool PelloraDeviceInfo::IsTablet(const DeviceInfo& device) {
    constexpr double largestPhone = 6.5; // inches across
    return std::hypot(device.MainDisplaySize.width(), device.MainDisplaySize.height()) / device.MainDisplayDpi
           > largestPhone;
}
