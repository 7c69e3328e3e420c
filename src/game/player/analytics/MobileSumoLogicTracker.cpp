#include "game/player/analytics/MobileSumoLogicTracker.h"

#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/threading/TimeUtil.h"

#include <QUuid>

namespace {

constexpr int32_t maxSessionsToLogPerVersion = 2;

} // namespace

MobileSumoLogicTracker::MobileSumoLogicTracker(WebClient& client, Prefs& prefs, const DeviceInfo& device,
                                               const QString& url)
    : _client(client),
      _prefs(prefs),
      _device(device),
      _url(url + "?client_os=" + BuildInfo::ClientOs + "&client_app_version=" + BuildInfo::BuildNumber()) {
    Logger::Debug(QString("[MobileSumoLogicTracker]::InitiateSession Counter: %1").arg(Sessions()));
}

QString MobileSumoLogicTracker::CounterKey() const { return "SumoSessionCounter_" + BuildInfo::Version(); }

double MobileSumoLogicTracker::SecondsSinceStart(const QDateTime& time) const {
    return _coldStart.isValid() ? static_cast<double>(_coldStart.msecsTo(time)) / 1000 : 0;
}

void MobileSumoLogicTracker::Log(const QString& counter, const JsonObject& parameters) {
    Log(counter, parameters, TimeUtil::CurrentDateTime());
}

void MobileSumoLogicTracker::Log(const QString& counter, const JsonObject& parameters, const QDateTime& time) {
    if (_hasSeenLobby || Sessions() >= maxSessionsToLogPerVersion)
        return;
    JsonObject body{{"counter", counter},
                    {"ts", time.toString("MM/dd/yyyy HH:mm:ss")},
                    {"os", _device.OperatingSystem},
                    {"device_name", _device.DeviceModel},
                    {"conn", DeviceInfo::ConnectionType()},
                    {"device_id", _device.AndroidId()},
                    {"session", _session},
                    {"build_number", BuildInfo::BuildNumber()},
                    {"user_type", _isNewUser ? "new" : "existing"}};
    // The collector knows none for a full minute.
    if (const double seconds = SecondsSinceStart(time); static_cast<int64_t>(seconds) % 60 > 0)
        body["cumulative_ts"] = QString::number(seconds);
    for (const JsonMember& parameter : parameters.Members())
        body[parameter.Name] = parameter.Value;
    const auto request = _client.CreateRequest(WebMethod::Post, _url, Json::Serialize(body));
    request->Headers["Content-Type"] = "application/json";
    request->Send(); // nobody waits for it
}

void MobileSumoLogicTracker::OnAppStarted(const QDateTime& start, bool isFirstInstall) {
    _coldStart = start;
    _session = QUuid::createUuid().toString(QUuid::WithoutBraces);
    _isNewUser = isFirstInstall;
    Log("game_launch", {{"step", "1"}}, start);
}

void MobileSumoLogicTracker::OnVendorLogin(const QString& vendor, const QString& errorCode) {
    if (_hasWebLogin)
        return;
    JsonObject parameters{{"sdk_name", vendor}, {"step", "4"}, {"result", errorCode.isEmpty() ? "success" : "error"}};
    if (!errorCode.isEmpty())
        parameters["error_code"] = errorCode;
    Log("vendor_login", parameters);
}

void MobileSumoLogicTracker::OnWebLogin() {
    if (!std::exchange(_hasWebLogin, true))
        Log("php_login", {{"result", "success"}, {"step", "5"}});
}

void MobileSumoLogicTracker::OnWebLoginFail(const QString& errorCode) {
    JsonObject parameters{{"result", "error"}};
    if (!errorCode.isEmpty())
        parameters["error_code"] = errorCode;
    parameters["step"] = "5";
    Log("php_login", parameters);
    CompleteSession();
}

void MobileSumoLogicTracker::OnGameServerLogin(const QString& errorCode) {
    if (!errorCode.isEmpty()) {
        Log("java_login", {{"step", "6"}, {"result", "error"}, {"error_code", errorCode}});
        CompleteSession();
    } else if (!std::exchange(_hasGameServerLogin, true)) {
        Log("java_login", {{"step", "6"}, {"result", "success"}});
    }
}

void MobileSumoLogicTracker::OnMainView() {
    Log("lobby_seen", {{"step", "7"}});
    if (!std::exchange(_hasSeenLobby, true))
        CompleteSession();
}

void MobileSumoLogicTracker::OnSuccessfulLogin() {
    const double seconds = SecondsSinceStart(TimeUtil::CurrentDateTime());
    Log("login_time", {{"result", QString::number(seconds)}, {"step", "8"}});
}

void MobileSumoLogicTracker::CompleteSession() {
    if (Sessions() >= maxSessionsToLogPerVersion)
        return;
    _prefs.SetInt(CounterKey(), Sessions() + 1);
    Logger::Debug(QString("[MobileSumoLogicTracker]::CompleteSession Counter: %1").arg(Sessions()));
}
