#include "game/account/NativeShareComposer.h"

#include "game/foundation/Logger.h"

#include <QCoreApplication>

Task<bool> NativeShareComposer::FacebookInvite() {
    if (!HasFriendPermission() && !co_await _facebook.GetReadPermission(FacebookManager::FriendsPermission)) {
        Logger::Error("Permission is not granted. Please make sure you have checked friend list permission.");
        co_return false;
    }
    const bool isSent = co_await _facebook.Service()->SendAppRequest(Localization::Localized("app_request_title"), {},
                                                                     QCoreApplication::applicationName());
    Logger::Info(isSent ? "Facebook invite success" : "Facebook invite error");
    co_return isSent;
}
