#pragma once

#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "game/foundation/localization/Localization.h"

#include <QDesktopServices>
#include <QUrl>

// An address from a server opens in the browser, and nowhere else.
struct WebPage {
    static bool Open(const QString& address) {
        const QUrl url(address, QUrl::StrictMode);
        return (url.scheme() == "https" || url.scheme() == "http") && QDesktopServices::openUrl(url);
    }

    // A page whose address must first be asked for.
    template <class Owner> static Task<bool> Open(const Owner&, Task<QString> address) {
        const Undo loading = LoadingController::Instance().ShowOnTop();
        co_return Open(co_await address);
    }
    // The same for a button, which says so if there is none.
    template <class Owner> static Task<void> Follow(const Owner& owner, Task<QString> address) {
        if (!co_await Open(owner, std::move(address)))
            InfoBar::Instance().TriggerMessage(Localization::Localized("default_error_message"), InfoKind::Trouble);
    }
};
