#include "screens/links/PushNotifications.h"

#include "game/connection/GameService.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/player/CurrentUser.h"
#include "game/player/DeviceIdManager.h"
#include "screens/doors/NotificationConsent.h"
#include "screens/links/DeepLinker.h"

namespace {

NotificationPermissionStatus StatusOf(int32_t permission) {
    return permission == 1                      ? NotificationPermissionStatus::Denied
           : permission >= 2 && permission <= 4 ? NotificationPermissionStatus::Authorized
                                                : NotificationPermissionStatus::NotDetermined;
}

} // namespace

PushNotifications::PushNotifications(Client& client) : _client(client) {
    Logger::Info("[RemoteNotificationService]::Initialize");
    _service.Start();
    _service.clicked.Subscribe(lifetime, [](const QString& action, const QString& link) {
        Logger::Info("[RemoteNotificationService]::HandleNotificationClicked => " + action);
        if (!link.isEmpty())
            DeepLinker::Instance().Receive(link);
    });
    NotificationConsent& consent = NotificationConsent::Instance();
    consent.getPermissionStatus = [this] { return StatusOf(_service.Permission()); };
    consent.promptForPermission = [this] { return AskForPermission(); };
    if (consent.getPermissionStatus() == NotificationPermissionStatus::Authorized)
        AskForPermission(); // the push service needs this call in each run
    client.deviceIds.pushIds = [this] { return DeviceIdManager::PushIds{_service.UserId(), _service.DeviceToken()}; };
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) {
        SendTags();
        SetLanguage();
    });
    client.paused.Subscribe(lifetime, [this](bool isPaused) {
        if (!isPaused)
            SendTags();
    });
    client.game.On<BanResponse>(
        lifetime, [this](const BanResponse& ban) { _service.SetTags({{"status", QString::number(ban.Type)}}); });
}

Task<bool> PushNotifications::AskForPermission() {
    Logger::Info("[RemoteNotificationService]::PromptForPermission");
    const bool isGranted = co_await _service.AskForPermission();
    Logger::Info(QString("[RemoteNotificationService]::PromptForPermission => ") + (isGranted ? "True" : "False"));
    co_return isGranted;
}

void PushNotifications::SetLanguage() {
    const QString code = LanguagesExtension::GetLanguageCode(Localization::CurrentLanguage()).toLower();
    Logger::Info("[RemoteNotificationService]::SetLanguage " + code);
    _service.SetLanguage(code);
}

void PushNotifications::SendTags() {
    const CurrentUser& user = _client.user;
    if (user.UserId.isEmpty() || user.Level <= 0)
        return;
    _service.RemoveTag("User_id");
    _service.SetTags({{"status", "0"}, {"Level", QString::number(user.Level)}, {"Chip", QString::number(user.Chips)}});
}
