#include "game/player/NativeShareComposer.h"

#include "game/foundation/Logger.h"

#include <QCoreApplication>

Task<bool> NativeShareComposer::FacebookInvite() {
    if (!HasFriendPermission()) {
        if (co_await _facebook.GetReadPermission(FacebookManager::FriendsPermission)) {
            Logger::Error("Permission is not granted. Please make sure you have checked friend list permission.");
            co_return false;
        }
        Logger::Debug("Thank you! Friend list permission is granted successfully.");
    }
    const bool isSent = !co_await _facebook.Service()->SendAppRequest(Localization::Localized("app_request_title"), {},
                                                                      QCoreApplication::applicationName());
    Logger::Info(isSent ? "Facebook invite success" : "Facebook invite error");
    co_return isSent;
}
