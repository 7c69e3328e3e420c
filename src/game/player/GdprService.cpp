#include "game/player/GdprService.h"

#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "sdk/core/json/Json.h"

namespace {

QString Language() { return LanguagesExtension::GetLanguageCode(Localization::DeviceLanguage()); }

QString Failed(const QString& reason) {
    Logger::Info("GetCorvanePin failed: " + reason);
    return {};
}

} // namespace

void GdprService::OnWebLogin(const WebLoginResponse& login) {
    _corvane = login.corvane;
    _gdpr = login.gdpr;
    _pin.clear();
}

Task<QString> GdprService::GetCorvanePin() {
    if (!_pin.isEmpty())
        co_return _pin;
    const int64_t xid = _corvane.xid;
    const QString url = QString("%1apps/%2/players/%3/pin")
                            .arg(_corvane.pin_generate_url, QString::number(_corvane.app_id), QString::number(xid));
    const auto request = _client.CreateRequest(WebMethod::Post, url, R"({"send_current_if_exists":true})");
    request->Headers = {{"app-id", QString::number(_corvane.app_id)},
                        {"authorization", "token " + _corvane.xtoken},
                        {"auth-type", "user"},
                        {"Content-Type", "application/json"}};
    const WebResult result = co_await request->Send();
    if (!result.IsSuccessful())
        co_return Failed(result.Message);
    if (!result.Response || result.Response->Bytes.isEmpty())
        co_return Failed("response is null or empty.");
    const JsonValue answer = Json::Deserialize(result.Response->Bytes);
    const auto* fields = answer.As<JsonObject>();
    if (!fields)
        co_return Failed("the answer is no record");
    if (fields->GetInt("status_code") != 0)
        co_return Failed(fields->GetObject("error_data").GetString("message"));
    if (_corvane.xid != xid)
        co_return Failed("another player has logged in");
    _pin = fields->GetObject("data").GetString("pin");
    Logger::Debug("GetCorvanePin received a PIN");
    co_return _pin;
}

QString GdprService::Popup(const char* page) const {
    return QString("%1%2_web.html?client=engine&xid=%3&").arg(_gdpr.popup_url, page, QString::number(_corvane.xid));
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
