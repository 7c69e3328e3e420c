#include "screens/campaigns/Notices.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/WebPage.h"
#include "engine/sound/AudioManager.h"
#include "game/connection/GameService.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/player/DeviceIdManager.h"
#include "screens/hud/HudController.h"

namespace {

bool HasAction(const SpecialDaysCampaignLogin& notice) {
    return !notice.action_url.isEmpty() && !notice.name.isEmpty();
}

bool IsLegal(const SpecialDaysCampaignLogin& notice) {
    return notice.prefab == "TosUpdatePopup" || notice.prefab == "PrivacyPolicyPopup";
}

// A notice's own words may lie in a template that this client does not have. Then it says what it brings; empty if it
// brings nothing.
QString WordsOf(const SpecialDaysCampaignLogin& notice) {
    QStringList lines;
    if (!notice.info_text.isEmpty())
        lines += Formats::KeepNumbers(notice.info_text);
    else if (IsLegal(notice))
        lines += Localization::Localized("ui_legal_text");
    if (notice.chip > 0)
        lines += Localization::Localized("x_chip_pascal", {Formats::ChipFormat(notice.chip)});
    else if (lines.isEmpty() && HasAction(notice))
        lines += Localization::Localized("ui_offer_extra_chips");
    return lines.join('\n');
}

} // namespace

Notices::Notices(Client& client)
    : _client(client),
      _campaign(Campaigns::Instance().Add({.Id = 1009,
                                           .Priority = 1001,
                                           .IsAlwaysShown = true,
                                           .Locations = {CampaignShowLocation::MainFirstEnter},
                                           .MayOpen = [this] { return !_notices.empty(); },
                                           .Show = [this] { return Show(); }})) {
    const auto forget = [this] {
        _notices.clear();
        _isFetched = false;
    };
    client.loggedOut.Subscribe(lifetime, forget);
    client.webLoggedIn.Subscribe(lifetime, [forget](const WebLoginResponse&) { forget(); });
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) {
        if (!std::exchange(_isFetched, true))
            Fetch();
    });
}

// Notices without a `prefab` are meant for other clients.
Task<void> Notices::Fetch() {
    const auto answer = co_await _client.web.AskForPlayer<SpecialDaysCampaignResponse>(
        WebCalls::SpecialDays, {{"device_id", _client.deviceIds.DeviceId()}});
    if (!answer || !_isFetched)
        co_return;
    _notices = answer->login;
    std::erase_if(_notices, [](const SpecialDaysCampaignLogin& notice) {
        return notice.prefab.isEmpty() || WordsOf(notice).isEmpty();
    });
    if (!_notices.empty())
        Campaigns::Instance().Report(_campaign);
}

// What the player could not read comes again at the next place, or else with the next login.
Task<Campaign::Flight> Notices::Show() {
    while (!_notices.empty() && _client.game.IsConnected()) {
        if (!co_await ShowOne(_notices.back()))
            break;
        if (!_notices.empty()) // else the player has logged out
            _notices.pop_back();
    }
    co_return std::nullopt;
}

// The page with the new terms opens in the browser, and the notice stays. False if the player has not read it.
Task<bool> Notices::ShowOne(SpecialDaysCampaignLogin notice) {
    Question question = Question::Success(WordsOf(notice));
    if (notice.chip > 0) {
        question.mainAnswer = Localization::Localized("collect");
        question.symbol = "gift";
    }
    if (IsLegal(notice)) {
        question.otherAnswer = Localization::Localized("ui_notice_read");
        question.otherKind = "plum";
    }
    const QString site = _client.web.WebSite();
    for (;;) {
        const Answer given = co_await Campaigns::Instance().Ask(question);
        if (given == Answer::Other)
            WebPage::Open(notice.prefab == "TosUpdatePopup" ? LegalLinks::Tos(site) : LegalLinks::Pp(site));
        else if (given == Answer::Closed)
            co_return !Campaigns::Instance().IsCutShort();
        else if (!HasAction(notice) || co_await Collect(notice))
            co_return true;
    }
}

// False if there was no answer. If the gift was paid all the same, its chips appear in the HUD by themselves.
Task<bool> Notices::Collect(SpecialDaysCampaignLogin notice) {
    Logger::Info("[SpecialDaysCampaignController]::OnActionButtonPressed " + notice.name);
    const Undo held = HudController::HoldBalances();
    Undo loading = LoadingController::Instance().Show();
    const auto answer = co_await _client.web.AskForPlayer<PopupCollectGiftResponse>(
        WebCalls::PopupGift, {{"path", notice.action_url}, {"popup_name", notice.name}});
    loading = {};
    if (!answer || !answer->Success()) {
        const QString reason =
            answer ? answer->message : Localization::Localized("default_error_message"); // it may have been paid
        co_await Campaigns::Instance().Ask(
            Question::Error(reason.isEmpty() ? Localization::Localized("ui_reward_missing") : reason));
        co_return answer.has_value();
    }
    if (notice.chip <= 0)
        co_return true;
    AudioManager::PlaySfx(SoundType::InAppPurchase, HapticPresetType::LightImpact);
    co_await HudController::Instance()->PlayCurrencyChangeAnimation(CurrencyType::Chip, notice.chip);
    co_return true;
}
