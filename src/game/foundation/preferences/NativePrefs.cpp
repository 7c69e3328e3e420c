#include "game/foundation/preferences/NativePrefs.h"

#include "game/foundation/Logger.h"

namespace {

const QString lastMappedKey = "LastNativePrefsMapped";
const QString nativeDeviceIdKey = "guestLoginDeviceId";
const QString deviceIdKey = "GuestLoginDeviceId";

struct Flag {
    QString native;
    QString key;
};
const std::array flags{Flag{"acceptedCorvane", "basicTutorialShown"},
                       Flag{"tournamentTutorialShown", "TournamentTutorialShown"},
                       Flag{"dicey_tutorial_shown", "RiskyTutorialShown"}};

} // namespace

void NativePrefs::MapTo(Prefs& prefs, int buildNumber) const {
    if (prefs.GetString(lastMappedKey).toInt() >= buildNumber)
        return;
    QString summary;
    for (const Flag& flag : flags) {
        const bool isSet = GetBool(flag.native);
        summary += QString("Native->%1: %2\n").arg(flag.native, isSet ? "True" : "False");
        if (!isSet || prefs.GetBool(flag.key))
            continue;
        summary += "Setting " + flag.key + ": true\n";
        prefs.SetBool(flag.key, true);
    }
    const QString deviceId = GetString(nativeDeviceIdKey);
    const bool isTaken = !deviceId.isEmpty() && prefs.GetString(deviceIdKey).isEmpty();
    if (isTaken)
        prefs.SetString(deviceIdKey, deviceId);
    summary += QString("The device id was %1\n").arg(isTaken ? "copied" : "read");
    Logger::Info("[NativePrefs]::MapNativePrefs Native Preferences Mapped:\n" + summary);
    prefs.SetString(lastMappedKey, QString::number(buildNumber));
    prefs.Save();
}
