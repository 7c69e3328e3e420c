#pragma once

#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "game/foundation/localization/Localization.h"
#include "sdk/platform/http/WebClient.h"

#include <QDesktopServices>
#include <QUrl>

// An address from a server opens in the browser, and nowhere else. Only https, because the address may contain the
// player's secrets.
struct WebPage {
    static bool IsAllowed(const QUrl& url) {
        return url.scheme() == "https" || (url.scheme() == "http" && WebClient::IsLoopback(url));
    }

    // Tells the player if the page does not open.
    static bool Open(const QString& address) {
        const bool isOpen = TryToOpen(address);
        if (!isOpen)
            InfoBar::Instance().TriggerMessage(Localization::Localized("default_error_message"), InfoKind::Trouble);
        return isOpen;
    }

    // A page whose address must first be asked for. The caller tells the player if that fails.
    template <class Owner> static Task<bool> Open(const Owner&, Task<QString> address) {
        const Undo loading = LoadingController::Instance().ShowOnTop();
        co_return TryToOpen(co_await address);
    }
    // The same for a button: it tells the player itself.
    template <class Owner> static Task<void> Follow(const Owner&, Task<QString> address) {
        Undo loading = LoadingController::Instance().ShowOnTop();
        const QString page = co_await address;
        loading = {};
        Open(page);
    }

private:
    static bool TryToOpen(const QString& address) {
        const QUrl url = WebClient::Parse(address);
        return IsAllowed(url) && QDesktopServices::openUrl(url);
    }
};
