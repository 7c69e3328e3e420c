#pragma once

#include "game/foundation/ServerSettings.h"
#include "game/foundation/web/LoginRecords.h"
#include "sdk/core/Task.h"
#include "sdk/platform/http/WebClient.h"

// The maker's pages about the player's data. Most of them open with a PIN that the player gets once in a session;
// without it their address is empty. Neither the PIN nor such an address is ever logged.
class GdprService {
public:
    GdprService(WebClient& client, const ServerSettings& settings) : _client(client), _settings(settings) {}

    void OnWebLogin(const WebLoginResponse& login); // also a refused one

    Task<QString> GetCorvanePin();
    Task<QString> GetDataRequestUrl();
    Task<QString> GetAccountDeleteUrl();
    Task<QString> GetAccountDeletedUrl();
    Task<QString> GetCcpaUrl();
    QString GetSuspendRequestUrl() const;
    const QString& CustomerSupportUrl() const { return _settings.CustomerSupportUrl; }
    Task<QString> GetGdprStatusRedirectUrl(); // why the player may not log in

private:
    QString Popup(const char* page) const;

    WebClient& _client;
    const ServerSettings& _settings;
    CorvaneInfo _corvane;
    GdprInfo _gdpr;
    QString _pin;

public:
    Lifetime lifetime;
};
