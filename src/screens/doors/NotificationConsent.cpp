#include "screens/doors/NotificationConsent.h"

#include "engine/popups/MessagePopup.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/player/LoginService.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto shownKey = "NotificationConsentPopupShownTimestamp";
constexpr int popupShowFrequencyInDays = 7;

} // namespace

bool NotificationConsent::CanOpen() {
    if (popupShown)
        return false;
    if (getPermissionStatus() == NotificationPermissionStatus::Authorized) {
        _client.prefs.DeleteKey(shownKey);
        return false;
    }
    const int64_t shown = _client.prefs.GetLong(shownKey);
    const QDate lastDay = QDateTime::fromSecsSinceEpoch(shown, Qt::UTC).date();
    return shown < 1 || lastDay.daysTo(TimeUtil::CurrentDateTime().date()) >= popupShowFrequencyInDays;
}

Task<void> NotificationConsent::Offer(NotificationConsentPopupType type) {
    if (!CanOpen())
        co_return;
    popupShown = true;
    const bool isFirstTime = type == NotificationConsentPopupType::FirstTime;
    if (!isFirstTime)
        _client.prefs.SetLong(shownKey, TimeUtil::CurrentTimestamp());

    // Whoever has once refused can only allow it in the settings of his phone.
    const bool isDenied = getPermissionStatus() == NotificationPermissionStatus::Denied;
    const QString event = isFirstTime ? "notif_welcome" : isDenied ? "notif_dailybonus1" : "notif_dailybonus2";
    const auto track = [&](const char* action, const char* popup) {
        Analytics::Track({.Counter = "popup",
                          .Kingdom = event,
                          .Phylum = action,
                          .Class = popup,
                          .Genus = Analytics::GetUserInfo()});
    };
    const char* const popup = isDenied ? "settings" : "system_popup";
    track("shown", popup);

    const QString text = isFirstTime ? "push_permission_desc_first_time" : "push_permission_desc_daily_bonus_1";
    Question question;
    question.title = Localization::Localized(isFirstTime ? "push_permission_title_first_time" : "push_permission_title",
                                             {Formats::NameFormat(_client.user.Name)});
    question.message =
        Localization::Localized((text + (isDenied ? "_settings" : "")).toLatin1(),
                                {Formats::ChipFormat(_client.login.GetLoginData().Config.registration_initial_chip)});
    question.mainAnswer = Localization::Localized(isDenied ? "push_permission_settings" : "push_permission_accept");
    question.symbol = "bell";
    if (co_await MessagePopup::Ask(question) != Answer::Main) {
        track("not_now", popup);
        co_return;
    }
    track("accept", popup);
    track(co_await promptForPermission() ? "yes" : "no", "");
}
