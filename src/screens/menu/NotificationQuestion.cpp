#include "screens/menu/NotificationQuestion.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/player/LoginService.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto shownKey = "NotificationConsentPopupShownTimestamp";
constexpr int popupShowFrequencyInDays = 7;

} // namespace

NotificationQuestion::NotificationQuestion(Client& client) : _client(client) {
    client.webLoggedIn.Subscribe(lifetime, [this](const WebLoginResponse& answer) {
        _isAsked = false;
        NotificationConsent::Instance().popupType =
            answer.is_new_user ? NotificationConsentPopupType::FirstTime : NotificationConsentPopupType::None;
    });
    using enum CampaignShowLocation;
    Campaigns::Instance().Add({.Id = 1011,
                               .Priority = 0,
                               .IsAlwaysShown = true,
                               .Locations = {MainFirstEnter, MainAfterGame, MainAfterLobby, MainAfterTutorial},
                               .MayOpen = [this] { return MayOpen(); },
                               .Show = [this] { return Ask(); }});
}

bool NotificationQuestion::MayOpen() const {
    const NotificationConsent& consent = NotificationConsent::Instance();
    if (_isAsked || consent.popupType == NotificationConsentPopupType::None)
        return false;
    if (consent.getPermissionStatus() == NotificationPermissionStatus::Authorized) {
        _client.prefs.DeleteKey(shownKey);
        return false;
    }
    const int64_t shown = _client.prefs.GetLong(shownKey);
    const QDate lastDay = QDateTime::fromSecsSinceEpoch(shown).date();
    return shown < 1 || lastDay.daysTo(TimeUtil::CurrentDateTime().toLocalTime().date()) >= popupShowFrequencyInDays;
}

Task<Campaign::Flight> NotificationQuestion::Ask() {
    _isAsked = true;
    const NotificationConsent& consent = NotificationConsent::Instance();
    const bool isFirstTime = consent.popupType == NotificationConsentPopupType::FirstTime;
    if (!isFirstTime)
        _client.prefs.SetLong(shownKey, TimeUtil::CurrentTimestamp());

    // After a refusal the phone allows notifications only in its own settings.
    const bool isDenied = consent.getPermissionStatus() == NotificationPermissionStatus::Denied;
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
    if (co_await Campaigns::Instance().Ask(question) != Answer::Main) {
        track("not_now", popup);
        co_return std::nullopt;
    }
    track("accept", popup);
    track(co_await consent.promptForPermission() ? "yes" : "no", "");
    co_return std::nullopt;
}
