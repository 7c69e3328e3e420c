#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "sdk/platform/device/DeviceInfo.h"

#include <functional>

// The id by which a guest is known: the device's own, or the one that a linked account has brought along.
class DeviceIdManager {
public:
    DeviceIdManager(Prefs& prefs, const DeviceInfo& device) : _prefs(prefs), _device(device) {}

    bool FromCache() const { return !_prefs.GetString(key).isEmpty(); }
    QString DeviceId() const { return FromCache() ? _prefs.GetString(key) : _device.AndroidId(); }
    void SetDeviceId(const QString& id) {
        if (id.isEmpty())
            return;
        _prefs.SetString(key, id);
        _prefs.Save(); // an account hangs on it
    }

    // By which the maker's push service finds this device. Set where that service exists.
    struct PushIds {
        QString User;
        QString Token;
    };
    std::function<PushIds()> pushIds = [] { return PushIds(); };

private:
    static constexpr auto key = "GuestLoginDeviceId";

    Prefs& _prefs;
    const DeviceInfo& _device;
};
