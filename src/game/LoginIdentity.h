#pragma once

#include "game/Client.h"
#include "game/foundation/BuildInfo.h"
#include "game/player/DeviceIdManager.h"
#include "game/player/FacebookManager.h"
#include "game/player/LoginService.h"
#include "game/player/PelloraDeviceInfo.h"

// Who the player is, and on which device. The game server wants to hear it at the login, and again at the door of the
// tournaments.
template <class Request> Request IdentityOf(const Client& client) {
    Request request;
    request.Name = client.user.Name;
    request.UserId = client.login.GetLoginData().UserId;
    if (client.facebook.Service())
        request.Roster = client.facebook.Service()->GetRoster();
    request.Hash = client.login.GetLoginData().Hash;
    request.DeviceId = client.deviceIds.DeviceId();
    request.DeviceType = static_cast<int32_t>(PelloraDeviceInfo::DeviceType);
    request.Version = BuildInfo::Version();
    request.VersionNumber = BuildInfo::BuildNumber();
    request.Locale = PelloraDeviceInfo::LocaleCode();
    if constexpr (requires { request.OsVersion; }) {
        request.OsVersion = client.device.OperatingSystemVersion.majorVersion();
        request.ConnectionType = PelloraDeviceInfo::ConnectionType(client.device);
    }
    return request;
}
