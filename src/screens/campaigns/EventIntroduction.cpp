/*
 * Invites the player, once per local calendar day, into an event that is running in its slot of
 * the main menu. A table of kinds drives this: each row becomes a campaign whose callbacks check
 * the slot and the stored date and then present the popup. The popup reads the event's id and
 * finish time once on loading, redraws the countdown every second, and closes on a press or when
 * the event finishes. The event is entered only after the popup's presentation has ended, and only
 * if the player accepted.
 */
#include "screens/campaigns/EventIntroduction.h"

#include "engine/sound/AudioManager.h"
#include "game/events/ExpressEventService.h"
#include "game/events/LeaguesManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "screens/doors/ExpressDoor.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

// Campaign callbacks and popups keep references to these rows, so the vector must neither grow nor
// be rebuilt once it is filled.
const std::vector<EventKind>& Kinds() {
    static const std::vector<EventKind> kinds{
        {.Place =
             {.Id = 1018, .Priority = 6, .IsAlwaysShown = true, .Locations = {CampaignShowLocation::MainFirstEnter}},
         .Event = ELeagueEvent::EXPRESS101,
         .Slot = &MainViewLeagueSectionModel::Middle,
         .ShownKey = "PrefKeyExpressTutorialPopupTriggeredToday_",
         .Counter = "train",
         .Title = "ui_menu_express",
         .Speech = "",
         .Action = "express_logo_start_journey",
         .Art = "events/express-engine-picture",
         .Enter = [] { ExpressDoor::Instance().board(EEventDirectory::TutorialPopup); }}};
    return kinds;
}

IntroductionSheet SheetOf(const EventKind& kind, std::chrono::seconds rest) {
    return {.Title = Localization::Localized(kind.Title),
            .Speech = *kind.Speech ? Localization::Localized(kind.Speech) : "",
            .TimeLeft = Formats::FormatTime(rest.count(), false, "", "{0}:{1}:{2}"),
            .Action = Localization::Localized(kind.Action),
            .Art = kind.Art};
}

} // namespace

PanelRow EventIntroductionPopup::Row() {
    // There is no client to ask here, so the panel gets the first kind and a fixed rest of 38 h 35
    // min, which is 138900 seconds.
    return {PanelName::ExpressEventTutorialPopupView, IntroductionView::File(), {Layer::UI, 9}, [](PanelView& panel) {
                qobject_cast<IntroductionView*>(&panel)->Show(SheetOf(Kinds().front(), 38h + 35min));
            }};
}

MainViewLeagueSectionDetailModel EventIntroductionPopup::Model() const {
    return _client.leagues.GetSectionDetail(_kind.Event);
}

void EventIntroductionPopup::OnViewLoaded() {
    // ShowTime and Track read both values, so they are set before the first drawing and the "seen"
    // report.
    _eventId = Model().EventId;
    _end = Model().FinishTime;
    ShowTime();
    _second.EachSecond([this] { ShowTime(); });
    // Events of other kinds finish through the same signal, hence the comparison. This way of
    // closing leaves _isAccepted false, so the event is not entered.
    _client.leagues.OnEventFinished.Subscribe(view->lifetime, [this](int32_t, ELeagueEvent event) {
        if (event == _kind.Event)
            Close();
    });
    On(&IntroductionView::accepted, [this] {
        AudioManager::PlayHaptic(HapticPresetType::LightImpact);
        Track("click");
        // Must be set before Close, because EventIntroduction::Show reads it as soon as the
        // presentation ends.
        _isAccepted = true;
        Campaigns::Instance().Leave();
        Close();
    });
    Track("seen");
}

void EventIntroductionPopup::ShowTime() {
    // Rounding up keeps a started second visible: 59001 ms show as 60 s, and zero appears only
    // when the time is really over. A finish time in the past is held at zero.
    if (view)
        view->Show(SheetOf(_kind, std::chrono::ceil<std::chrono::seconds>(
                                      std::max(_end - FrameClock::Instance().Now(), std::chrono::milliseconds(0)))));
}

// A press is reported with the league's segment, everything else with the event's own.
void EventIntroductionPopup::Track(const char* deed) const {
    const LeagueCurrentEventSummaryModel* league = _client.leagues.GetLeagueSummaryModel(_eventId);
    // The QString makes this a comparison of text; two plain char pointers would be compared by
    // address.
    const bool isOfEvent = _kind.Event == ELeagueEvent::EXPRESS101 && deed != QString("click");
    const int32_t segment = isOfEvent ? _client.express.Room().SegmentId : league ? league->SegmentId : 0;
    // Value is in whole minutes, rounded toward zero: 119 s left are reported as 1.
    Analytics::Track({.Counter = _kind.Counter,
                      .Value = (_end - FrameClock::Instance().Now()) / 1min,
                      .Attribute = EventUnit().Add(_eventId).Add(segment),
                      .Kingdom = deed,
                      .Phylum = "tutorial",
                      .Genus = Analytics::GetUserInfoEventUnit()});
}

EventIntroduction::EventIntroduction(Client& client) : _client(client) {
    for (const EventKind& kind : Kinds())
        Add(kind);
}

void EventIntroduction::Add(const EventKind& kind) {
    Campaign row = kind.Place;
    // Both callbacks keep this and a reference to the kind, so the object must live as long as
    // Campaigns may call them.
    row.MayOpen = [this, &kind] { return MayOpen(kind); };
    row.Show = [this, &kind] { return Show(&kind); };
    Campaigns::Instance().Add(std::move(row));
}

QString EventIntroduction::ShownKey(const EventKind& kind) const { return kind.ShownKey + _client.user.UserId; }

bool EventIntroduction::MayOpen(const EventKind& kind) const {
    const auto slot = _client.leagues.GetMainViewLeagueSectionModel().*kind.Slot;
    // Dates are compared, not spans: shown at 23:50, the popup may come again at 00:10.
    const QDate shown = TimeUtil::TimestampToDateTime(_client.prefs.GetLong(ShownKey(kind))).toLocalTime().date();
    // The slot can hold a different event than this kind's, so its event is checked before its
    // state counts.
    return slot.LeagueEvent == kind.Event && slot.HasEventStarted
           && slot.IsEventVisibilityRequirementPassed(_client.user.Level)
           && shown != TimeUtil::CurrentDateTime().toLocalTime().date();
}

// The event may have ended while other popups were shown.
Task<Campaign::Flight> EventIntroduction::Show(const EventKind* kind) {
    if (!MayOpen(*kind))
        co_return std::nullopt;
    // Written after the check, which it would otherwise fail, and before the popup, so that
    // closing it without accepting also uses up the day.
    _client.prefs.SetLong(ShownKey(*kind), TimeUtil::CurrentTimestamp());
    const auto popup = Make<EventIntroductionPopup>(_client, *kind);
    co_await Campaigns::Instance().Present(popup);
    if (popup->IsAccepted())
        kind->Enter();
    co_return std::nullopt;
}
