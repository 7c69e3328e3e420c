#include "screens/fortune/FortuneFeature.h"

#include "engine/popups/MessagePopup.h"
#include "game/connection/GameService.h"
#include "game/events/LeaguesManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/player/CurrentUser.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto introducedKey = "PrefKeyFortuneTellerTutorialPopupTriggeredToday_"; // followed by the player's id

} // namespace

// Once a day, while the fortune teller has a place in the menu.
bool FortuneFeature::MayIntroduce() const {
    const auto slot = _client.leagues.GetMainViewLeagueSectionModel().Top;
    const int64_t shown = _client.prefs.GetLong(introducedKey + _client.user.UserId);
    return slot.LeagueEvent == ELeagueEvent::FORTUNE_TELLER && slot.HasEventStarted
           && slot.IsEventVisibilityRequirementPassed(_client.user.Level)
           && TimeUtil::TimestampToDateTime(shown).toLocalTime().date()
                  != TimeUtil::CurrentDateTime().toLocalTime().date();
}

Task<Campaign::Flight> FortuneFeature::Introduce() {
    if (!MayIntroduce()) // the event may have ended while other popups were shown
        co_return std::nullopt;
    _client.prefs.SetLong(introducedKey + _client.user.UserId, TimeUtil::CurrentTimestamp());
    const auto popup = Make<FortuneTutorialPopup>(_client);
    co_await Campaigns::Instance().Present(popup);
    if (popup->IsFortuneWanted()) {
        Campaigns::Instance().Leave();
        Enter(EEventDirectory::TutorialPopup);
    }
    co_return std::nullopt;
}

// After a login the player stands in the menu and is not told if the fortune teller cannot be reached.
Task<void> FortuneFeature::Enter(EEventDirectory from) {
    FortuneReports(_client).OnButtonClicked(from);
    Undo loading = LoadingController::Instance().Show();
    const bool isThere = co_await _client.fortune.GetDetails();
    loading = {};
    if (!Foyer::Instance().IsInMenu() || TableDoor::Instance().hasTable() || FadeTransition::Instance().IsActive())
        co_return; // the player has gone on to a table, or is on the way to one
    if (isThere)
        co_await Foyer::Instance().EnterLobby(Make<FortuneController>(_client, from), [] { return false; });
    else if (from != EEventDirectory::AutoOpen)
        co_await MessagePopup::ShowError(Localization::Localized("default_error_message_2"), true);
    else if (_client.game.IsConnected())
        Campaigns::Instance().Enter(CampaignShowLocation::MainFirstEnter);
}
