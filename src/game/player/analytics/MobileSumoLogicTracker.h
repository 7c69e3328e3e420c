#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "sdk/core/json/JsonValue.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/http/WebClient.h"

// Tells a log collector how far the first two sessions of each version come, from the start of the game to its lobby.
// No build installs it: nothing of this leaves a device until somebody connects it.
class MobileSumoLogicTracker {
public:
    // The address of the collector, with its token.
    MobileSumoLogicTracker(WebClient& client, Prefs& prefs, const DeviceInfo& device, const QString& url);

    void OnAppStarted(const QDateTime& start, bool isFirstInstall);
    void OnInteractive() { Log("login_screen", {{"step", "2"}}); }
    void OnLoginStart(const QString& loginType) { Log("login_click", {{"login_method", loginType}, {"step", "3"}}); }
    void OnVendorLogin(const QString& vendor, const QString& errorCode);
    void OnWebLogin();
    void OnWebLoginFail(const QString& errorCode);
    void OnGameServerLogin(const QString& errorCode); // empty for a success
    void OnMainView();
    void OnSocketError(const QString& errorCode, const QString& description) {
        Log("socket_error", {{"result", errorCode}, {"error_code", description}});
    }
    void OnSuccessfulLogin();

private:
    QString CounterKey() const;
    int32_t Sessions() const { return _prefs.GetInt(CounterKey()); }
    double SecondsSinceStart(const QDateTime& time) const;
    void Log(const QString& counter, const JsonObject& parameters);
    void Log(const QString& counter, const JsonObject& parameters, const QDateTime& time);
    void CompleteSession();

    WebClient& _client;
    Prefs& _prefs;
    const DeviceInfo& _device;
    QString _url;
    QDateTime _coldStart;
    QString _session;
    bool _isNewUser = false;
    bool _hasWebLogin = false;
    bool _hasGameServerLogin = false;
    bool _hasSeenLobby = false;
};
