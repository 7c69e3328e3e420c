#include "game/account/GdprService.h"

#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "sdk/core/json/Json.h"

namespace {

QString Language() { return LanguagesExtension::GetLanguageCode(Localization::DeviceLanguage()); }

} // namespace

void GdprService::OnWebLogin(const WebLoginResponse& login) {
    _corvane = login.corvane;
    _gdpr = login.gdpr;
    _pin.clear();
}

Task<QString> GdprService::GetCorvanePin() {
    if (!_pin.isEmpty())
        co_return _pin;
    const QString url =
        QString("%1apps/%2/players/%3/pin").arg(_corvane.pin_generate_url).arg(_corvane.app_id).arg(_corvane.xid);
    const auto request = _client.CreateRequest(WebMethod::Post, url, R"({"send_current_if_exists":true})");
    request->Headers = {{"app-id", QString::number(_corvane.app_id)},
                        {"authorization", "token " + _corvane.xtoken},
                        {"auth-type", "user"},
                        {"Content-Type", "application/json"}};
    const WebResult result = co_await request->Send();
    const JsonValue answer = Json::Deserialize(result.Response ? result.Response->Bytes : QByteArray());
    const auto* fields = answer.As<JsonObject>();
    if (!result.IsSuccessful() || !fields) {
        Logger::Info("GetCorvanePin failed: " + (fields ? result.Message : "there is no readable answer"));
        co_return QString();
    }
    if (fields->GetInt("status_code") != 0) {
        Logger::Info("GetCorvanePin failed: " + fields->GetObject("error_data").GetString("message"));
        co_return QString();
    }
    _pin = fields->GetObject("data").GetString("pin");
    co_return _pin;
}

QString GdprService::Popup(const char* page) const {
    return QString("%1%2_web.html?client=engine&xid=%3&").arg(_gdpr.popup_url, page).arg(_corvane.xid);
}

Task<QString> GdprService::GetDataRequestUrl() {
    const QString pin = co_await GetCorvanePin();
    co_return pin.isEmpty() ? QString()
                            : Popup("dataRequest")
                                  + QString("pin=%1&appId=%2&gdprBaseUrl=%3&csUrl=%4&language=%5")
                                        .arg(pin, QString::number(_corvane.app_id), _corvane.privacy_site_url,
                                             _corvane.cs_site_url, Language());
}

Task<QString> GdprService::GetAccountDeletedUrl() {
    const QString pin = co_await GetCorvanePin();
    co_return pin.isEmpty()
        ? QString()
        : Popup("accountDeleted")
              + QString("pin=%1&appId=%2&gdprBaseUrl=%3&language=%4")
                    .arg(pin, QString::number(_corvane.app_id), _corvane.privacy_site_url, Language());
}

QString GdprService::GetSuspendRequestUrl() const {
    return Popup("suspended") + QString("csUrl=%1&language=%2").arg(_corvane.cs_site_url, Language());
}

Task<QString> GdprService::GetAccountDeleteUrl() {
    const QString pin = co_await GetCorvanePin();
    co_return pin.isEmpty() ? QString()
                            : QString("%1app/%2/player/%3/request/delete?playerPin=%4&locale=%5")
                                  .arg(_corvane.privacy_site_url, QString::number(_corvane.app_id),
                                       QString::number(_corvane.xid), pin, Language());
}

Task<QString> GdprService::GetCcpaUrl() {
    const QString pin = co_await GetCorvanePin();
    co_return pin.isEmpty()
        ? QString()
        : QString("%1app/%2/player/%3/ccpa?playerPin=%4")
              .arg(_corvane.privacy_site_url, QString::number(_corvane.app_id), QString::number(_corvane.xid), pin);
}

Task<QString> GdprService::GetGdprStatusRedirectUrl() {
    if (_gdpr.IsAccountSuspended())
        co_return GetSuspendRequestUrl();
    if (!_gdpr.IsAccountDeleted())
        co_return QString();
    co_return co_await GetAccountDeletedUrl();
}
