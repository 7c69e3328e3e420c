/*
 * Builds the analytics events for leagues. Each Trigger method puts together the fields that
 * differ, mostly from units such as LeagueUnit and MilestoneUnit, and hands them to Track, which
 * fills in the common ones and sends the event. What it tells of events, details and rewards is
 * read from LeaguesManager at that moment, so a report must be sent while the manager still holds
 * the state it is about. The only state kept here is whether an event's joining has been told.
 */
#include "game/events/LeaguesAnalytics.h"

#include "game/events/LeaguesManager.h"
#include "game/player/analytics/Analytics.h"

namespace {

// The report has words of its own, which differ in part from the service's names: "champ_101"
// there is "pellora_championship" here. Kinds without a case, the fortune teller among them, give
// an empty text.
const char* PhylumOf(ELeagueEvent kind) {
    switch (kind) {
    case ELeagueEvent::SPIN_WHEEL:
        return "spin_wheel";
    case ELeagueEvent::VORID51:
        return "risky_51";
    case ELeagueEvent::CHAMPIONSHIPS_101:
        return "pellora_championship";
    case ELeagueEvent::RUDOV101:
        return "risky_101";
    case ELeagueEvent::EXPRESS101:
        return "express";
    default:
        return "";
    }
}

// Only these two origins are named; the spin, the popup and the express game give an empty text.
const char* TextOf(ELeagueDirectory directory) {
    return directory == ELeagueDirectory::Lobby ? "lobby" : directory == ELeagueDirectory::AutoOpen ? "auto_open" : "";
}

} // namespace

// Sets these four fields itself, whatever the caller has put there.
void LeaguesAnalytics::Track(int32_t eventId, ELeagueEvent kind, AnalyticsEvent event) const {
    event.Counter = "league";
    event.Value = RemainingMinutes(eventId);
    event.Phylum = PhylumOf(kind);
    event.Genus = Analytics::GetUserInfo();
    Analytics::Track(event);
}

// To the end of an event that runs; below 0 to the start of one that is to come.
int64_t LeaguesAnalytics::RemainingMinutes(int32_t eventId) const {
    // An event that neither runs nor is announced gives 0, so the reports on a past season's
    // reward carry 0.
    if (!_leagues.HasLeagueActive(eventId))
        return 0;
    const auto now = FrameClock::Instance().Now();
    // Ten minutes before a start the first difference gives -10; ten minutes before an end the
    // second gives 10.
    const auto rest = _leagues.HasLeagueEventFinished(eventId) ? now - _leagues.StartTime(eventId)
                                                               : _leagues.FinishTime(eventId) - now;
    // The cast cuts towards zero: 90 seconds give 1, and -90 seconds give -1.
    return std::chrono::duration_cast<std::chrono::minutes>(rest).count();
}

// The number comes from the rules in the details, and the manager holds these for one event at a
// time. For another event, or a grade that the rules do not name, it is 0.
int32_t LeaguesAnalytics::GradeNumber(int32_t eventId, const LeaguePlace& place) const {
    const LeagueDetailsModel* const details = _leagues.GetDetails(eventId);
    return details ? std::max(details->GetGradeNumber(place), 0) : 0;
}

EventUnit LeaguesAnalytics::LeagueUnit(int32_t eventId) const {
    const LeagueDetailsModel* const details = _leagues.GetDetails(eventId);
    if (!details || (!details->HasMe() && details->Current.list.empty())) // the player has no league there
        return {};
    const LeaguePlace place = details->Place();
    // The order of the values is the format of the report: league, group, grade number, size of
    // the group, own rank. RewardUnit and the joined report keep the same order.
    return EventUnit()
        .Add(place.LeagueNumber)
        .Add(place.GroupId)
        .Add(GradeNumber(eventId, place))
        .Add(std::ssize(details->Current.list))
        .Add(details->Current.me.current_rank.rank);
}

EventUnit LeaguesAnalytics::MilestoneUnit(int32_t eventId) const {
    const LeagueCurrentEventSummaryModel* const event = _leagues.GetLeagueSummaryModel(eventId);
    const LeagueDetailsModel* const details = _leagues.GetDetails(eventId);
    // The segment is told only while the event runs and its details are loaded. Without the
    // details the unit is the id and 0; for an event that does not run it is 0 and 0.
    return EventUnit().Add(event ? eventId : 0).Add(event && details ? details->Current.segment_id : 0);
}

EventUnit LeaguesAnalytics::RewardUnit(int32_t eventId) const {
    const LeagueRewardPopupModel* const reward = _leagues.GetLeagueRewardPopupModel(eventId);
    if (!reward)
        return {};
    // Here the size is the capacity that came with the reward, not the length of a loaded list.
    return EventUnit()
        .Add(reward->Place.LeagueNumber)
        .Add(reward->Place.GroupId)
        .Add(GradeNumber(eventId, reward->Place))
        .Add(reward->Capacity)
        .Add(reward->Rank);
}

// The ids come from the reward itself, because its event may have left the running ones, and
// MilestoneUnit would then give zeros.
EventUnit LeaguesAnalytics::RewardMilestoneUnit(int32_t eventId) const {
    const LeagueRewardPopupModel* const reward = _leagues.GetLeagueRewardPopupModel(eventId);
    return EventUnit().Add(reward ? reward->EventId : 0).Add(reward ? reward->SegmentId : 0);
}

void LeaguesAnalytics::TriggerSeenEvent(int32_t eventId, ELeagueEvent kind, ELeagueDirectory directory) const {
    // This report is left out for an event that is neither running nor announced; the click and
    // open reports go out all the same.
    if (_leagues.HasLeagueActive(eventId))
        Track(eventId, kind,
              {.Attribute = MilestoneUnit(eventId),
               .Kingdom = "seen",
               .Class = TextOf(directory),
               .Family = LeagueUnit(eventId)});
}

void LeaguesAnalytics::TriggerClickEvent(int32_t eventId, ELeagueEvent kind, ELeagueDirectory directory) const {
    Track(eventId, kind,
          {.Attribute = MilestoneUnit(eventId),
           .Kingdom = "click",
           .Class = TextOf(directory),
           .Family = LeagueUnit(eventId)});
}

void LeaguesAnalytics::TriggerClickResultEvent(int32_t eventId, ELeagueEvent kind, bool isEligible,
                                               const QString& action) const {
    // The action is told only for a player who is not eligible.
    Track(eventId, kind,
          {.Attribute = MilestoneUnit(eventId),
           .Kingdom = "click_result",
           .Class = isEligible ? "eligible:success" : "not_eligible:" + action,
           .Family = LeagueUnit(eventId)});
}

void LeaguesAnalytics::TriggerOpenEvent(int32_t eventId, ELeagueEvent kind, ELeagueDirectory directory) const {
    Track(eventId, kind,
          {.Attribute = MilestoneUnit(eventId),
           .Kingdom = "open",
           .Class = TextOf(directory),
           .Family = LeagueUnit(eventId)});
}

void LeaguesAnalytics::TriggerDataUpdatedEventGame(const AdditionalLeagueData& data, int64_t gameId) const {
    // Place, ranks and score are those of the data given, so they are right even while the manager
    // holds the details of another event.
    const EventUnit place = EventUnit()
                                .Add(data.Place.LeagueNumber)
                                .Add(data.Place.GroupId)
                                .Add(data.Place.GradeId)
                                .Add(data.Rankings.LatestRank)
                                .Add(data.Rankings.MyRank);
    // The family is a copy of the place with the score added; the class stays without it.
    Track(data.EventId, data.LeagueEvent,
          {.Attribute = EventUnit().Add(data.EventId).Add(data.SegmentId).Add(gameId),
           .Kingdom = "game",
           .Class = place,
           .Family = EventUnit(place).Add(data.Score)});
}

void LeaguesAnalytics::TriggerDataUpdatedEventSpinWheel(int32_t eventId, int64_t previousScore, int64_t currentScore,
                                                        int32_t step) const {
    // Both units begin with the player's present place. Only the last value differs, the score
    // before and after the spin.
    Track(eventId, ELeagueEvent::SPIN_WHEEL,
          {.Attribute = MilestoneUnit(eventId).Add(step),
           .Kingdom = "spin",
           .Class = LeagueUnit(eventId).Add(previousScore),
           .Family = LeagueUnit(eventId).Add(currentScore)});
}

void LeaguesAnalytics::TriggerCollectClickedEvent(int32_t eventId, ELeagueEvent kind) const {
    Track(eventId, kind,
          {.Attribute = RewardMilestoneUnit(eventId),
           .Kingdom = "reward_collect_click",
           .Class = "lobby",
           .Family = RewardUnit(eventId)});
}

void LeaguesAnalytics::TriggerClaimClickedEvent(int32_t eventId, ELeagueEvent kind,
                                                const LeagueRewardPopupModel& reward) const {
    // Without a prize the range is -1, which must not reach at(), so the prize is reported as 0.
    const int32_t range = reward.PriceRewardsRangeIndex();
    Track(eventId, kind,
          {.Attribute = RewardMilestoneUnit(eventId),
           .Kingdom = "reward_collect_claim",
           .Class = EventUnit()
                        .Add(reward.EarnedChips)
                        .Add(reward.Rank)
                        .Add(range < 0 ? 0 : reward.Prizes.at(static_cast<size_t>(range)).Prize)
                        .Add(reward.LeagueRewards)
                        .Add(reward.ExtraChipRewards),
           .Family = RewardUnit(eventId)});
}

void LeaguesAnalytics::TriggerJoinedEvent(const AdditionalLeagueData& data) {
    // UpdateJoinedTrackModels has to bring a segment above 0 first. An event known at the login
    // with segment 0, which later gets 15, is reported on the next call and not again.
    const auto joined = _leagueJoinedTrackModels.find(data.EventId);
    if (joined == _leagueJoinedTrackModels.end() || joined->second.IsTrackEventTriggered
        || joined->second.SegmentId <= 0)
        return;
    joined->second.IsTrackEventTriggered = true;
    const bool isKnown = data.Rankings.LatestRank > 0; // after a spin of the wheel only the event's details are known
    // Data without a segment takes the ids from MilestoneUnit, and data without a size takes the
    // place from LeagueUnit. Both need the event's details to be loaded.
    Track(data.EventId, data.LeagueEvent,
          {.Attribute =
               data.SegmentId == 0 ? MilestoneUnit(data.EventId) : EventUnit().Add(data.EventId).Add(data.SegmentId),
           .Kingdom = "joined",
           .Class = "user_triggered",
           .Family = isKnown ? EventUnit()
                                   .Add(data.Place.LeagueNumber)
                                   .Add(data.Place.GroupId)
                                   .Add(GradeNumber(data.EventId, data.Place))
                                   .Add(data.Rankings.LatestRank)
                                   .Add(data.Rankings.MyRank)
                             : LeagueUnit(data.EventId)});
}

void LeaguesAnalytics::UpdateJoinedTrackModels(int32_t eventId, int32_t segmentId) {
    // An event not met before gets an entry here and can still be reported. A segment of 0 or -1
    // means that the player has not joined. Once the joining is told, the segment stays as it is.
    JoinedTrackModel& joined = _leagueJoinedTrackModels[eventId];
    if (!joined.IsTrackEventTriggered)
        joined.SegmentId = segmentId;
}
