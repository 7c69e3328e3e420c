#include "screens/leagues/LeagueSection.h"

#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "game/events/LeaguesManager.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "screens/doors/FortuneDoor.h"
#include "screens/doors/LeagueVisit.h"
#include "screens/doors/ModeCard.h"
#include "screens/doors/WheelVisit.h"
#include "screens/leagues/LeagueLook.h"
#include "screens/leagues/LeagueRewardsPopup.h"

namespace {

constexpr auto countdownBeforeStart = 48h;
constexpr int32_t masters = 2;  // group whose emblem stands for the whole league
constexpr auto lastMoment = 2s; // a countdown in whole seconds, which was some time on its way, may end late

} // namespace

LeagueSection::LeagueSection(Client& client, Controller& menu) : _client(client), _menu(menu) {
    client.leagues.OnLeagueRedirection.Subscribe(
        lifetime, [this](int32_t eventId, ELeagueEvent kind, ELeagueDirectory from) { Enter(eventId, kind, from); });
}

std::vector<MainViewLeagueSectionDetailModel> LeagueSection::Slots() const {
    const MainViewLeagueSectionModel section = _client.leagues.GetMainViewLeagueSectionModel();
    if (!section.HasAnyEventVisibilityRequirementPassed(_client.user.Level))
        return {};
    return {section.Top, section.Middle, section.Bottom};
}

std::vector<LeagueCardRow> LeagueSection::Cards() const {
    std::vector<LeagueCardRow> cards;
    for (const MainViewLeagueSectionDetailModel& league : Slots())
        cards.push_back(CardOf(league));
    return cards;
}

LeagueCardRow LeagueSection::CardOf(const MainViewLeagueSectionDetailModel& league) const {
    const LeagueLook* const look = LeagueLook::Of(league.LeagueEvent);
    const bool isFortuneTeller = league.LeagueEvent == ELeagueEvent::FORTUNE_TELLER; // an event without a ranking
    if (!look && !isFortuneTeller)
        return {};
    LeagueCardRow card{look ? look->Emblem(masters) : "events/fortune-hostess-happy",
                       Localization::Localized(look ? look->Title : "ui_menu_fortune_teller")};
    card.HasReward = league.HasUnclaimedReward;
    card.IsOpen = league.HasUnclaimedReward
                  || (league.HasEventStarted && league.IsEventVisibilityRequirementPassed(_client.user.Level));
    const bool isTrain = league.LeagueEvent == ELeagueEvent::EXPRESS101 && league.HasEventStarted;
    card.Action = Localization::Localized(league.HasUnclaimedReward ? "main_view_league_section_event_claim_reward"
                                          : isFortuneTeller ? "fortune_teller_league_main_cards_action_button_text"
                                          : isTrain         ? "express_logo_start_journey"
                                                            : "league_main_cards_action_button_text");
    if (league.HasUnclaimedReward) {
        card.Info = Localization::Localized("main_view_league_section_event_finished");
        return card;
    }
    card.Info = CountdownOf(league);
    card.IsCounting = !card.Info.isEmpty();
    if (!card.IsCounting)
        card.Info = Localization::Localized("league_main_cards_starting_soon_text");
    return card;
}

QString LeagueSection::CountdownOf(const MainViewLeagueSectionDetailModel& league) const {
    const auto end = league.HasEventStarted ? league.FinishTime : league.StartTime;
    const auto rest = end - FrameClock::Instance().Now();
    const bool isFar = !league.HasEventStarted && rest > countdownBeforeStart;
    if (!league.IsEventActive || rest <= 0ms || isFar || !league.IsEventVisibilityRequirementPassed(_client.user.Level))
        return "";
    const auto seconds = std::chrono::ceil<std::chrono::seconds>(rest);
    return Localization::Localized(league.HasEventStarted ? "main_view_league_section_event_remaining_time"
                                                          : "main_view_league_section_event_start_to_time",
                                   {Formats::FormatTime(seconds.count(), false, "", "{0}:{1}:{2}")});
}

void LeagueSection::OnMenuSeen() {
    if (!std::exchange(_isSeenTold, true)) {
        TriggerSeenEvents();
        _seen.Start(1s, [this] { _isSeenTold = false; });
    }
}

// The championship is reported even while another event stands in its place.
void LeagueSection::TriggerSeenEvents() const {
    const LeaguesManager& leagues = _client.leagues;
    const auto tell = [&leagues](const MainViewLeagueSectionDetailModel& league) {
        leagues.analytics.TriggerSeenEvent(league.EventId, league.LeagueEvent, ELeagueDirectory::Lobby);
    };
    const auto slots = Slots();
    if (slots.empty())
        return;
    tell(slots[2]);
    ReportOpenEvent(slots[0]);
    ReportOpenEvent(slots[1]);
    if (slots[1].LeagueEvent == ELeagueEvent::SPIN_WHEEL)
        tell(slots[1]);
    tell(leagues.GetSectionDetail(ELeagueEvent::CHAMPIONSHIPS_101));
}

// Once for each player.
void LeagueSection::ReportOpenEvent(const MainViewLeagueSectionDetailModel& league) const {
    const bool isExpress = league.LeagueEvent == ELeagueEvent::EXPRESS101;
    if (!isExpress && league.LeagueEvent != ELeagueEvent::FORTUNE_TELLER)
        return;
    const char* const event = isExpress ? "Express" : "FortuneTeller";
    const QString key = QString("PrefKey%1OpenEventTriggered_").arg(event) + _client.user.UserId;
    if (_client.prefs.GetBool(key, false))
        return;
    _client.prefs.SetBool(key, true);
    const auto rest = league.FinishTime - FrameClock::Instance().Now();
    const LeagueCurrentEventSummaryModel* const summary = _client.leagues.GetLeagueSummaryModel(league.EventId);
    EventUnit attribute = EventUnit().Add(league.EventId);
    if (!isExpress)
        attribute.Add(summary ? summary->SegmentId : 0);
    Analytics::Track({.Counter = isExpress ? "train" : "fortune_teller",
                      .Value = summary ? std::chrono::duration_cast<std::chrono::minutes>(rest).count() : 0,
                      .Attribute = attribute,
                      .Kingdom = "eligible",
                      .Phylum = "event_opened",
                      .Genus = Analytics::GetUserInfo()});
}

void LeagueSection::Press(int place) {
    const auto slots = Slots();
    if (LoadingController::Instance().IsActive() || place < 0 || place >= std::ssize(slots))
        return;
    const MainViewLeagueSectionDetailModel& league = slots.at(static_cast<size_t>(place));
    const auto reward = _client.leagues.GetClaimableEventId(league.LeagueEvent);
    Logger::Info(QString("[MainController]::OnLeagueEventButtonPressed leagueEvent: %1 leagueEventId: %2 "
                         "hasUnclaimedReward: %3")
                     .arg(NameOf(league.LeagueEvent))
                     .arg(league.EventId)
                     .arg(league.HasUnclaimedReward));
    if (!CardOf(league).IsOpen)
        return; // the event has ended since the card was drawn
    if (league.HasUnclaimedReward && reward) {
        _client.leagues.analytics.TriggerClickEvent(league.EventId, league.LeagueEvent, ELeagueDirectory::Lobby);
        CollectReward(*reward, league.LeagueEvent);
    } else if (league.LeagueEvent == ELeagueEvent::EXPRESS101 && league.HasEventStarted && ExpressDoor::Find()) {
        ExpressDoor::Instance().board(EEventDirectory::Lobby);
    } else if (league.LeagueEvent == ELeagueEvent::FORTUNE_TELLER) {
        if (league.HasEventStarted && FortuneDoor::Find())
            FortuneDoor::Instance().Enter(EEventDirectory::Lobby);
    } else {
        Enter(league.EventId, league.LeagueEvent, ELeagueDirectory::Lobby);
    }
}

Task<void> LeagueSection::CollectReward(int32_t eventId, ELeagueEvent kind) {
    if (std::exchange(_isCollecting, true))
        co_return;
    const Undo collected([this] { _isCollecting = false; });
    const auto popup = Make<LeagueRewardsPopup>(_client, eventId, kind);
    const bool isThere = co_await popup->Fetch();
    if (!_menu.IsActive())
        co_return;
    if (isThere) {
        _menu.OpenAsSub(popup);
        co_await popup->Opened();
    } else if (_client.leagues.IsClaimable(eventId)) { // else the season has brought this player nothing
        InfoBar::Instance().TriggerMessage(Localization::Localized("default_error_message"), InfoKind::Trouble);
    }
}

// If the player is not in the league: a press in the menu explains the way in, a link does nothing.
Task<void> LeagueSection::Enter(int32_t eventId, ELeagueEvent kind, ELeagueDirectory from) {
    const LeaguesManager& leagues = _client.leagues;
    const bool isFromMenu = from == ELeagueDirectory::Lobby;
    leagues.analytics.TriggerClickEvent(eventId, kind, isFromMenu ? from : ELeagueDirectory::AutoOpen);
    bool isThere = false;
    {
        const Undo loading = LoadingController::Instance().Show();
        isThere = co_await _client.leagues.SendLeagueDetailRequest(eventId, kind);
    }
    if (!_menu.IsActive())
        co_return;
    if (isThere && leagues.AmIParticipatedToEvent(eventId)) {
        leagues.analytics.TriggerClickResultEvent(eventId, kind, true, "");
        Visits::Open(LeagueVisit{eventId, kind, from}, &_menu);
    } else if (isFromMenu && isThere) {
        ExplainEntry(eventId, kind);
    } else if (isFromMenu) {
        leagues.analytics.TriggerClickResultEvent(eventId, kind, false, "error");
        if (leagues.TimeLeft(eventId) < lastMoment)
            InfoBar::Instance().TriggerMessage(Localization::Localized("main_view_league_section_event_finished"));
        else
            MessagePopup::ShowError(Localization::Localized("default_error_message_2"));
    }
}

Task<void> LeagueSection::ExplainEntry(int32_t eventId, ELeagueEvent kind) {
    const LeagueLook* const look = LeagueLook::Of(kind);
    if (!look)
        co_return;
    const auto popup = std::make_shared<MessagePopup>(
        Question{.message = Localization::Localized(look->NotIn),
                 .mainAnswer = Localization::Localized(look->Way ? look->Way : "ui_popup_ok"),
                 .symbol = "trophy"});
    ModeCards::Instance().popupEntered.Raise(popup);
    const bool isWanted = co_await popup->GetAnswer() == Answer::Main && look->Way;
    _client.leagues.analytics.TriggerClickResultEvent(eventId, kind, false, isWanted ? "spin_wheel" : "close");
    if (isWanted && kind == ELeagueEvent::SPIN_WHEEL && WheelDoor::Find())
        WheelDoor::Instance().Open({.From = ESpinWheelDirectory::DeepLink});
    else if (isWanted && look->Mode == MenuItemType::None)
        playNowWanted.Raise();
    else if (isWanted)
        ModeCards::Instance().pressed.Raise(look->Mode);
}
