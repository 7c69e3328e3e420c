#include "engine/review/InAppRater.h"

#include "game/foundation/Logger.h"

#include <QDesktopServices>

QUrl InAppRater::StorePage() { return QUrl("market://details?id=" OKEY_PACKAGE); }

Task<void> InAppRater::StartInAppReview() {
    const char* failed = "preload";
    auto error = requestFlow ? co_await requestFlow() : ReviewErrorCode::PlayStoreNotFound;
    if (error == ReviewErrorCode::NoError) {
        failed = "display";
        error = co_await launchFlow();
    }
    if (error == ReviewErrorCode::NoError)
        co_return; // the store decides whether the player is asked
    Logger::Warn(QString("[AndroidInAppRater] Failed to %1 review prompt. Navigating to Google Play. ").arg(failed)
                 + NameOf(error));
    QDesktopServices::openUrl(_storePage);
}
