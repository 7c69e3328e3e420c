/*
 * Keeps the lists of events that run, that are announced and whose reward waits, and moves events
 * along as the frame clock passes their times. The service tells seconds to go, which become
 * points on that clock. One timer waits for the nearest start or end, so any change to the running
 * or announced events must be followed by WaitForNextEvent. Details are held for one event at a
 * time, rewards by event id. The fortune teller's events have their own source but share the
 * lists, and each refresh replaces only its own part.
 */
#include "game/events/LeaguesManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/EventCalls.h"
#include "game/player/CurrentUser.h"

namespace {

constexpr int32_t expressLevel = 7;

std::chrono::milliseconds InSeconds(int32_t seconds) {
    // A countdown below 0 counts as 0, so the event is due at once.
    return FrameClock::Instance().Now() + std::chrono::seconds(std::max(seconds, 0));
}

// The express has its own least level, 7, whatever the service's rules say.
EventRule RuleFor(ELeagueEvent kind, const EventRule& rules) {
    return {kind == ELeagueEvent::EXPRESS101 ? expressLevel : rules.min_req_level, 0};
}

// The pointer leads into the list. It must not be used after the list has changed, nor across a
// co_await, during which that may happen.
template <class Model> const Model* Find(const std::vector<Model>& models, int32_t id) {
    const auto model = std::ranges::find(models, id, &Model::Id);
    return model == models.end() ? nullptr : &*model;
}

// An id that comes twice is that of the first.
template <class Model> void Add(std::vector<Model>& models, Model model) {
    // Ids are compared without regard to the kind, so an event of another kind with the same id is
    // left out, too.
    if (model.LeagueEvent != ELeagueEvent::NONE && !Find(models, model.Id))
        models.push_back(std::move(model));
}

template <class Model> bool HasKind(const std::vector<Model>& models, ELeagueEvent kind) {
    return std::ranges::find(models, kind, &Model::LeagueEvent) != models.end();
}

QString Words(ELeagueEvent kind, int32_t eventId) {
    return QString(" leagueEvent: %1 eventId: %2").arg(NameOf(kind)).arg(eventId);
}

} // namespace

LeaguesManager::LeaguesManager(LoginEvents& login, WebService& web, const CurrentUser& user) : _web(web), _user(user) {
    login.firstLoads.Add([this] { return SendFetchLeaguesDataRequest(); });
    login.loggedOut.Subscribe(lifetime, [this] { Clear(); });
}

void LeaguesManager::Clear() {
    _currentEventSummaryModels.clear();
    _upcomingEventModels.clear();
    _claimableCompletedEventModels.clear();
    _rewardPopupModels.clear();
    _details.reset();
    analytics.ClearJoinedTrackModels();
    // The timer was set for events that are gone now.
    _next.Cancel();
}

// Ends when the data of the first reward that waits have come, too, or have failed.
Task<bool> LeaguesManager::SendFetchLeaguesDataRequest() {
    std::optional<Task<std::optional<FortuneTellerSummaryModel>>> summary; // both are asked at once
    // The function is optional. Without it there is no summary, and the result depends on the
    // leagues alone.
    if (fortuneTellerSummary)
        summary = fortuneTellerSummary();
    const auto answer = co_await _web.AskForPlayer<FetchLeaguesDataResponse>(WebCalls::Leagues);
    std::optional<FortuneTellerSummaryModel> fortuneTeller;
    // The lists change only after both answers are in, so nobody sees the new leagues while the
    // other request is still awaited.
    if (summary)
        fortuneTeller = co_await *summary;
    // Each part is replaced only by an answer of its own; where one fails, its former events stay
    // and go on being timed.
    if (answer)
        HandleLeaguesSummaryResponse(*answer);
    else
        Logger::Error("[LeagueManager]::SendFetchLeaguesDataRequest : SendFetchLeaguesDataResponse Error!");
    if (fortuneTeller)
        AddFortuneTeller(*fortuneTeller);
    // Add puts events at the end, so the order is made once both parts are in. GetSectionDetail
    // takes the first announced event of a kind, which is the next one only in this order.
    std::ranges::sort(_upcomingEventModels, {}, &LeagueUpcomingEventModel::StartTime);
    WaitForNextEvent();
    // After a failure the waiting rewards are those of an earlier answer, and none is fetched. The
    // pointer is not touched after the wait: the id and the kind are read from it before.
    if (const LeagueClaimableCompletedEventModel* const reward = answer ? GetAClaimableCompletedEventModel() : nullptr)
        co_await FetchLeagueRewardPopupModel(reward->Id, reward->LeagueEvent);
    // A reward that could not be fetched does not make the result false.
    co_return answer && (!summary || fortuneTeller);
}

void LeaguesManager::HandleLeaguesSummaryResponse(const FetchLeaguesDataResponse& answer) {
    // The fortune teller's events stay, because this answer does not replace them and her own
    // request may have failed.
    const auto isLeague = [](const auto& event) { return event.LeagueEvent != ELeagueEvent::FORTUNE_TELLER; };
    std::erase_if(_currentEventSummaryModels, isLeague);
    std::erase_if(_upcomingEventModels, isLeague);
    _claimableCompletedEventModels.clear();
    // The entries are built anew from this answer. An event that comes with a segment above 0
    // counts as told already, so its joining is not reported.
    analytics.ClearJoinedTrackModels();
    for (const LeagueCurrentEvent& event : answer.current_events) {
        const ELeagueEvent kind = LeagueHelpers::GetELeagueEvent(event.event_name);
        // This has to be asked before Add. Afterwards every event would be found, and without the
        // question a second entry with the same id would overwrite the segment of the first.
        if (kind != ELeagueEvent::NONE && !Find(_currentEventSummaryModels, event.event_id))
            analytics.AddJoinedTrackModel(event.event_id, event.segment_id);
        Add(_currentEventSummaryModels, {event.event_id, event.event_name, kind, InSeconds(event.countdown),
                                         event.am_i_participated, event.segment_id, RuleFor(kind, answer.rules)});
    }
    for (const LeagueUpcomingEvent& event : answer.upcoming_events) {
        const ELeagueEvent kind = LeagueHelpers::GetELeagueEvent(event.event_name);
        // The duration counts from the start: 60 seconds to go and a duration of 3600 put the
        // finish 3660 seconds from now.
        const auto start = InSeconds(event.countdown_for_starting);
        Add(_upcomingEventModels, {event.event_id, event.event_name, kind, start,
                                   start + std::chrono::seconds(event.event_duration), RuleFor(kind, answer.rules)});
    }
    // The service's order is kept, and the first one is what GetAClaimableCompletedEventModel
    // gives.
    for (const LeagueClaimableCompletedEvent& event : answer.claimable_completed_events)
        Add(_claimableCompletedEventModels,
            {event.event_id, event.event_name, LeagueHelpers::GetELeagueEvent(event.event_name)});
}

// Her former events go first, since Add would otherwise keep an old entry and drop the new one
// with the same id.
void LeaguesManager::AddFortuneTeller(const FortuneTellerSummaryModel& summary) {
    const auto isHers = [](const auto& event) { return event.LeagueEvent == ELeagueEvent::FORTUNE_TELLER; };
    std::erase_if(_currentEventSummaryModels, isHers);
    std::erase_if(_upcomingEventModels, isHers);
    for (const LeagueCurrentEventSummaryModel& event : summary.CurrentEventSummaryModels)
        Add(_currentEventSummaryModels, event);
    for (const LeagueUpcomingEventModel& event : summary.UpcomingEventModels)
        Add(_upcomingEventModels, event);
}

// All that is due moves before anybody is told, also what has begun and ended in one pause.
void LeaguesManager::FollowEvents() {
    // One reading of the clock serves all the tests below, so an event cannot count as running in
    // one step and as finished in the next.
    const auto now = FrameClock::Instance().Now();
    const auto hasStarted = [now](const LeagueUpcomingEventModel& event) { return event.StartTime <= now; };
    const auto hasFinished = [now](const LeagueCurrentEventSummaryModel& event) { return event.FinishTime <= now; };
    std::vector<LeagueCurrentEventSummaryModel> started;
    std::vector<LeagueCurrentEventSummaryModel> finished;
    for (const LeagueUpcomingEventModel& event : _upcomingEventModels) {
        if (!hasStarted(event))
            continue;
        // The player is not in a new event yet: it starts with no participation and with -1 as its
        // segment.
        started.push_back({event.Id, event.Name, event.LeagueEvent, event.FinishTime, false, -1, event.EventRule});
        Add(_currentEventSummaryModels, started.back());
        analytics.UpdateJoinedTrackModels(event.Id, -1);
    }
    // Removed only after the loop, which still walks through this list.
    std::erase_if(_upcomingEventModels, hasStarted);
    // An event that began and ended in the pause is told only as finished. With a start at 40, a
    // finish at 90 and the clock at 100, it moves to the running events, leaves this list and is
    // found by the loop below.
    std::erase_if(started, hasFinished);
    for (const LeagueCurrentEventSummaryModel& event : _currentEventSummaryModels) {
        if (!hasFinished(event))
            continue;
        finished.push_back(event);
        // Has to be asked while the event is still among the running ones, because the
        // participation is read from there. The fortune teller's events never wait for a reward in
        // this list.
        if (AmIParticipatedToEvent(event.Id) && event.LeagueEvent != ELeagueEvent::FORTUNE_TELLER)
            Add(_claimableCompletedEventModels, {event.Id, event.Name, event.LeagueEvent});
    }
    std::erase_if(_currentEventSummaryModels, hasFinished);
    // The timer is set before anybody is told, so what a listener changes, a new timer included,
    // is not undone afterwards. The loops below walk through local copies, and a listener may
    // change the lists.
    WaitForNextEvent();
    for (const LeagueCurrentEventSummaryModel& event : started) {
        Logger::Info("[LeaguesManager]::OnEventStartedTimerCallback raised");
        OnEventStarted.Raise(event.Id, event.LeagueEvent);
    }
    for (const LeagueCurrentEventSummaryModel& event : finished) {
        Logger::Info(QString("[LeaguesManager]::OnEventFinishedTimerCallback raised eventId: %1 eventType: %2")
                         .arg(event.Id)
                         .arg(NameOf(event.LeagueEvent)));
        OnEventFinished.Raise(event.Id, event.LeagueEvent);
    }
}

void LeaguesManager::WaitForNextEvent() {
    std::optional<std::chrono::milliseconds> next;
    // The first time is compared with itself and so becomes the nearest one.
    const auto consider = [&next](std::chrono::milliseconds time) { next = std::min(next.value_or(time), time); };
    for (const LeagueCurrentEventSummaryModel& event : _currentEventSummaryModels)
        consider(event.FinishTime);
    for (const LeagueUpcomingEventModel& event : _upcomingEventModels)
        consider(event.StartTime);
    // The old timer goes even when no event is left, for it belongs to times that may not hold any
    // more.
    _next.Cancel();
    // A time that has passed gives a wait of 0. FollowEvents calls this method again, so the chain
    // goes on as long as there are events.
    if (next)
        _next.Start(std::max(*next - FrameClock::Instance().Now(), 0ms), [this] { FollowEvents(); });
}

const LeagueCurrentEventSummaryModel* LeaguesManager::GetLeagueSummaryModel(int32_t eventId) const {
    return Find(_currentEventSummaryModels, eventId);
}

const LeagueUpcomingEventModel* LeaguesManager::GetUpcoming(int32_t eventId) const {
    return Find(_upcomingEventModels, eventId);
}

// "Active" takes in events that are only announced; ask GetLeagueSummaryModel for one that runs.
bool LeaguesManager::HasLeagueActive(int32_t eventId) const {
    return GetLeagueSummaryModel(eventId) || GetUpcoming(eventId);
}

bool LeaguesManager::HasLeagueEventStarted(int32_t eventId) const {
    // A running event has the start time 0 and so counts as started. An announced one does so once
    // its time has come, even if FollowEvents has not moved it yet.
    return HasLeagueActive(eventId) && FrameClock::Instance().Now() >= StartTime(eventId);
}

std::chrono::milliseconds LeaguesManager::StartTime(int32_t eventId) const {
    const LeagueUpcomingEventModel* const event = GetUpcoming(eventId);
    // The start is not kept once an event runs, so 0 stands for a running event as well as for an
    // unknown one.
    return event && !GetLeagueSummaryModel(eventId) ? event->StartTime : 0ms;
}

std::chrono::milliseconds LeaguesManager::FinishTime(int32_t eventId) const {
    const LeagueCurrentEventSummaryModel* const event = GetLeagueSummaryModel(eventId);
    // An announced event gives 0, too, although its finish is known: only the running ones are
    // looked up.
    return event ? event->FinishTime : 0ms;
}

std::chrono::milliseconds LeaguesManager::TimeLeft(int32_t eventId) const {
    return std::max(FinishTime(eventId) - FrameClock::Instance().Now(), 0ms);
}

bool LeaguesManager::AmIParticipatedToEvent(int32_t eventId) const {
    const LeagueCurrentEventSummaryModel* const event = GetLeagueSummaryModel(eventId);
    const LeagueDetailsModel* const details = GetDetails(eventId);
    // Either source is enough. The details also count for an event that has left the running ones,
    // as long as they are held.
    return (event && event->AmIParticipated) || (details && details->HasMe());
}

int32_t LeaguesManager::GetCurrentEventId(ELeagueEvent kind) const {
    // Of several running events of one kind this is the first, while GetSectionDetail takes the
    // last.
    const auto event =
        std::ranges::find(_currentEventSummaryModels, kind, &LeagueCurrentEventSummaryModel::LeagueEvent);
    return event == _currentEventSummaryModels.end() ? -1 : event->Id;
}

const LeagueClaimableCompletedEventModel* LeaguesManager::GetAClaimableCompletedEventModel() const {
    return _claimableCompletedEventModels.empty() ? nullptr : &_claimableCompletedEventModels.front();
}

std::optional<int32_t> LeaguesManager::GetClaimableEventId(ELeagueEvent kind) const {
    const auto event =
        std::ranges::find(_claimableCompletedEventModels, kind, &LeagueClaimableCompletedEventModel::LeagueEvent);
    return event == _claimableCompletedEventModels.end() ? std::nullopt : std::optional(event->Id);
}

bool LeaguesManager::IsClaimable(int32_t eventId) const { return Find(_claimableCompletedEventModels, eventId); }

const LeagueDetailsModel* LeaguesManager::GetDetails(int32_t eventId) const {
    // A request for another event replaces the details, so the pointer is good only until then.
    return _details && _details->EventId == eventId ? &*_details : nullptr;
}

const LeagueRewardPopupModel* LeaguesManager::GetLeagueRewardPopupModel(int32_t eventId) const {
    const auto reward = _rewardPopupModels.find(eventId);
    return reward == _rewardPopupModels.end() ? nullptr : &reward->second;
}

bool LeaguesManager::HasUnclaimedRewardAndNewEventNotStarted(ELeagueEvent kind) const {
    // A new season of the same kind hides the old reward here, but it stays in the list and can
    // still be claimed.
    return HasKind(_claimableCompletedEventModels, kind) && !HasKind(_currentEventSummaryModels, kind);
}

// The last one that runs, or else the next that is announced.
MainViewLeagueSectionDetailModel LeaguesManager::GetSectionDetail(ELeagueEvent kind) const {
    MainViewLeagueSectionDetailModel detail{.LeagueEvent = kind};
    // The loop goes on after a match, so a later event of the kind replaces an earlier one.
    for (const LeagueCurrentEventSummaryModel& event : _currentEventSummaryModels) {
        if (event.LeagueEvent == kind) {
            detail.EventId = event.Id;
            detail.EventRule = event.EventRule;
        }
    }
    const auto next = std::ranges::find(_upcomingEventModels, kind, &LeagueUpcomingEventModel::LeagueEvent);
    // An announced event is taken only where none runs. With neither, the id stays -1.
    if (detail.EventId == -1 && next != _upcomingEventModels.end()) {
        detail.EventId = next->Id;
        detail.EventRule = next->EventRule;
    }
    detail.IsEventActive = HasLeagueActive(detail.EventId);
    detail.HasEventStarted = HasLeagueEventStarted(detail.EventId);
    detail.StartTime = StartTime(detail.EventId);
    detail.FinishTime = FinishTime(detail.EventId);
    // No reward of the fortune teller is shown as waiting.
    detail.HasUnclaimedReward = kind != ELeagueEvent::FORTUNE_TELLER && HasUnclaimedRewardAndNewEventNotStarted(kind);
    return detail;
}

MainViewLeagueSectionDetailModel LeaguesManager::GetPrivilegedEvent(ELeagueEvent first, ELeagueEvent second) const {
    const std::array models{GetSectionDetail(first), GetSectionDetail(second)};
    // The second kind is tested first, so the first one is shown when the player's level is too
    // low for both.
    if (!models[1].IsEventVisibilityRequirementPassed(_user.Level))
        return models[0];
    if (!models[0].IsEventVisibilityRequirementPassed(_user.Level))
        return models[1];
    for (const MainViewLeagueSectionDetailModel& model : models) {
        // A waiting reward comes before a running event: if the first kind runs and the second has
        // only a reward, the second is shown.
        if (HasUnclaimedRewardAndNewEventNotStarted(model.LeagueEvent))
            return model;
    }
    for (const MainViewLeagueSectionDetailModel& model : models) {
        if (GetLeagueSummaryModel(model.EventId))
            return model;
    }
    // Here neither kind runs, and the lesser start time decides; when both are equal, the first
    // kind stays.
    return models[1].StartTime < models[0].StartTime ? models[1] : models[0];
}

MainViewLeagueSectionModel LeaguesManager::GetMainViewLeagueSectionModel() const {
    return {GetPrivilegedEvent(ELeagueEvent::CHAMPIONSHIPS_101, ELeagueEvent::FORTUNE_TELLER),
            GetPrivilegedEvent(ELeagueEvent::SPIN_WHEEL, ELeagueEvent::EXPRESS101),
            GetPrivilegedEvent(ELeagueEvent::RUDOV101, ELeagueEvent::VORID51)};
}

Task<std::optional<LeagueRewardPopupModel>> LeaguesManager::FetchLeagueRewardPopupModel(int32_t eventId,
                                                                                        ELeagueEvent kind) {
    const auto answer = co_await _web.AskForPlayer<LeagueClaimableBonusResponse>(WebCalls::LeagueClaimableBonus,
                                                                                 {{"event_id", eventId}});
    if (answer)
        HandleLeagueClaimableBonusResponse(eventId, kind, *answer);
    else
        Logger::Error("[LeagueManager]::SendLeagueClaimableBonusRequest : SendLeagueClaimableBonusResponse Error!");
    // Read back from the store instead of the answer: after a failed request the caller gets the
    // reward fetched earlier, if there is one, and after an answer without a prize gets nothing.
    const LeagueRewardPopupModel* const reward = GetLeagueRewardPopupModel(eventId);
    co_return reward ? std::optional(*reward) : std::nullopt;
}

void LeaguesManager::HandleLeagueClaimableBonusResponse(int32_t eventId, ELeagueEvent kind,
                                                        const LeagueClaimableBonusResponse& answer) {
    // Nothing can be collected for such an event, so it leaves both stores. Otherwise it would
    // stay in front of the list as the next reward to fetch.
    if (answer.prize.IsEmpty()) {
        Logger::Warn(QString("[LeaguesManager]::HandleLeagueClaimableBonusResponse leagueEventId: %1 leagueEvent: %2 "
                             "object is not valid in Response(LeagueClaimableBonusResponse)")
                         .arg(eventId)
                         .arg(NameOf(kind)));
        _rewardPopupModels.erase(eventId);
        std::erase_if(_claimableCompletedEventModels, [eventId](const auto& event) { return event.Id == eventId; });
        return;
    }
    // The key is the id that was asked for, so a repeated fetch overwrites the entry.
    _rewardPopupModels[eventId] = {answer.event_id,
                                   answer.segment_id,
                                   kind,
                                   {answer.league_number, answer.league_group_id, answer.league_group_grade_id},
                                   answer.rank,
                                   answer.score,
                                   answer.bonus_chips,
                                   LeaguePrizeByRankModel::Of(answer.prize),
                                   answer.prize.league_prize_chips,
                                   answer.prize.extra_prize_chips,
                                   LeagueHelpers::GetELeagueChest(answer.chest),
                                   answer.capacity};
}

Task<LeagueClaim> LeaguesManager::SendLeagueClaimBonusRequest(int32_t eventId, ELeagueEvent kind) {
    Logger::Info("[LeagueManager]::SendLeagueClaimBonusRequest : Send SendLeagueClaimBonusRequest"
                 + Words(kind, eventId));
    const auto answer =
        co_await _web.AskForPlayer<LeagueClaimBonusResponse>(WebCalls::LeagueClaimBonus, {{"event_id", eventId}});
    if (answer) {
        // When the service refuses, the reward goes on waiting. The popup's model stays in either
        // case, so that the analytics can still report it.
        if (answer->success)
            std::erase_if(_claimableCompletedEventModels, [eventId](const auto& event) { return event.Id == eventId; });
        co_return {answer->success, answer->bonus_chips};
    }
    Logger::Error("[LeagueManager]::SendLeagueClaimBonusRequest : SendLeagueClaimBonusResponse Error!");
    // The request may have come through all the same. Then the reward does not wait any more.
    const LeagueRewardPopupModel* const reward = GetLeagueRewardPopupModel(eventId);
    // The amount is taken before the next wait, during which the pointer could become invalid.
    const int64_t chips = reward ? reward->EarnedChips : 0;
    const auto summary = co_await _web.AskForPlayer<FetchLeaguesDataResponse>(WebCalls::Leagues);
    // With no answer this time either, a default LeagueClaim is returned and the lists stay as
    // they were.
    if (!summary)
        co_return {};
    HandleLeaguesSummaryResponse(*summary);
    // The answer has replaced the running and the announced events, so the timer must be set
    // again.
    WaitForNextEvent();
    // The fresh list decides. With a popup that promised 5000, an event missing from the list
    // gives success and 5000; one that is still listed gives no success.
    co_return {!IsClaimable(eventId), chips};
}

Task<bool> LeaguesManager::SendLeagueDetailRequest(int32_t eventId, ELeagueEvent kind) {
    // GetCurrentEventId and GetSectionDetail give -1 for a kind without an event, so their result
    // can be passed on unchecked.
    if (eventId == -1) { // there is no such event
        _details.reset();
        co_return false;
    }
    const auto answer =
        co_await _web.AskForPlayer<LeagueDetailResponse>(WebCalls::LeagueDetail, {{"event_id", eventId}});
    if (answer)
        HandleLeagueDetailResponse(eventId, kind, *answer);
    else
        Logger::Error("[LeagueManager]::SendLeagueDetailRequest : SendLeagueDetailResponse Error!");
    // After a failed request this is still true if earlier details of the same event are held;
    // those of another event do not count.
    co_return GetDetails(eventId) != nullptr;
}

void LeaguesManager::HandleLeagueDetailResponse(int32_t eventId, ELeagueEvent kind,
                                                const LeagueDetailResponse& answer) {
    // Cleared before the check, so an answer without rules or champions leaves no details at all,
    // not even the former ones.
    _details.reset();
    if (!answer.all_league_rules || !answer.current_league_champions)
        return;
    _details.emplace(eventId, kind, answer);
    analytics.UpdateJoinedTrackModels(eventId, answer.current_league_details.segment_id);
    // Has to come after the new details are in place, since AmIParticipatedToEvent reads them. A
    // participation once noted stays, because that method counts the old flag, too.
    const auto event = std::ranges::find(_currentEventSummaryModels, eventId, &LeagueCurrentEventSummaryModel::Id);
    if (event != _currentEventSummaryModels.end())
        event->AmIParticipated = AmIParticipatedToEvent(eventId);
}

Task<std::optional<std::vector<LeagueUser>>> LeaguesManager::GetChampsListModel(int32_t eventId, ELeagueEvent kind) {
    Logger::Info("[LeagueManager]::SendLeagueChampionsUserListRequest : Send SendLeagueChampionsUserListRequest"
                 + Words(kind, eventId));
    const auto answer =
        co_await _web.AskForPlayer<LeagueChampionsUserListResponse>(WebCalls::LeagueChampions, {{"event_id", eventId}});
    if (!answer) {
        Logger::Error(
            "[LeagueManager]::SendLeagueChampionsUserListRequest : SendLeagueChampionsUserListResponse Error!");
        // A failure gives no list, which callers can tell from an empty one.
        co_return std::nullopt;
    }
    // Sorts by rank and keeps players who share one, in the order of the answer: with ranks 2, 1,
    // 2 the second comes first and the other two follow as they came. A plain map would lose one
    // of them.
    std::multimap<int32_t, LeagueUser> byRank;
    for (const LeagueUser& user : answer->list)
        byRank.emplace(user.rank, user);
    std::vector<LeagueUser> champions;
    for (const auto& [rank, user] : byRank)
        champions.push_back(user);
    co_return champions;
}

// A place in an event that is not known to run is how the game hears of a new season.
Task<std::optional<AdditionalLeagueData>> LeaguesManager::SendUserLeagueAdditionalDataRequest(int32_t eventId,
                                                                                              int64_t tableId) {
    const auto answer =
        co_await _web.AskForPlayer<FetchUserLeagueAdditionalResponse>(WebCalls::LeagueRank, {{"event_id", eventId}});
    // An answer whose data is not valid is treated like a failed request and changes nothing.
    if (!answer || !answer->data.IsValid()) {
        Logger::Error("[LeagueManager]::SendUserLeagueAdditionalDataRequest : SendUserLeagueAdditionalDataResponse "
                      "Error! data not valid");
        co_return std::nullopt;
    }
    const LeagueRank& rank = answer->data;
    analytics.UpdateJoinedTrackModels(eventId, rank.segment_id);
    const auto event = std::ranges::find(_currentEventSummaryModels, eventId, &LeagueCurrentEventSummaryModel::Id);
    // A place in the event shows that the player takes part. For an unknown event the refresh is
    // started but not awaited, so the caller gets the place at once and the lists follow later.
    if (event != _currentEventSummaryModels.end())
        event->AmIParticipated = true;
    else
        SendFetchLeaguesDataRequest();
    // The kind comes from the name in the answer and is NONE for an unknown one. The latest rank
    // is the group's capacity here, while GetRankingsMenuModel takes the length of the loaded
    // list.
    co_return AdditionalLeagueData{eventId,
                                   rank.segment_id,
                                   LeagueHelpers::GetELeagueEvent(rank.league_name),
                                   tableId,
                                   {rank.league_number, rank.league_group_id, rank.league_group_grade_id},
                                   {rank.rank, rank.capacity, rank.reward_start_rank},
                                   rank.score};
}
