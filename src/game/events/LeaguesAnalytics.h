#pragma once

#include "game/events/LeagueModels.h"
#include "game/player/analytics/AnalyticsEvent.h"

#include <map>

class LeaguesManager;

// Reports what players see and do in leagues. "Joined" is told once for each event, and never for an event that the
// player was in at the login already.
class LeaguesAnalytics {
public:
    explicit LeaguesAnalytics(const LeaguesManager& leagues) : _leagues(leagues) {}

    void TriggerSeenEvent(int32_t eventId, ELeagueEvent kind, ELeagueDirectory directory) const;
    void TriggerClickEvent(int32_t eventId, ELeagueEvent kind, ELeagueDirectory directory) const;
    void TriggerClickResultEvent(int32_t eventId, ELeagueEvent kind, bool isEligible, const QString& action) const;
    void TriggerOpenEvent(int32_t eventId, ELeagueEvent kind, ELeagueDirectory directory) const;
    void TriggerDataUpdatedEventGame(const AdditionalLeagueData& data, int64_t gameId) const;
    void TriggerDataUpdatedEventSpinWheel(int32_t eventId, int64_t previousScore, int64_t currentScore,
                                          int32_t step) const;
    void TriggerCollectClickedEvent(int32_t eventId, ELeagueEvent kind) const;
    void TriggerClaimClickedEvent(int32_t eventId, ELeagueEvent kind, const LeagueRewardPopupModel& reward) const;
    void TriggerJoinedEvent(const AdditionalLeagueData& data);

    // Whether the player is in an event: its segment is above 0 then.
    void ClearJoinedTrackModels() { _leagueJoinedTrackModels.clear(); }
    void AddJoinedTrackModel(int32_t eventId, int32_t segmentId) {
        _leagueJoinedTrackModels[eventId] = {segmentId, segmentId > 0};
    }
    void UpdateJoinedTrackModels(int32_t eventId, int32_t segmentId);

private:
    struct JoinedTrackModel {
        int32_t SegmentId = 0;
        bool IsTrackEventTriggered = false;
    };

    void Track(int32_t eventId, ELeagueEvent kind, AnalyticsEvent event) const;
    int64_t RemainingMinutes(int32_t eventId) const;
    EventUnit LeagueUnit(int32_t eventId) const;
    EventUnit MilestoneUnit(int32_t eventId) const;
    EventUnit RewardUnit(int32_t eventId) const;
    EventUnit RewardMilestoneUnit(int32_t eventId) const;
    int32_t GradeNumber(int32_t eventId, const LeaguePlace& place) const; // 0 for none

    const LeaguesManager& _leagues;
    std::map<int32_t, JoinedTrackModel> _leagueJoinedTrackModels;
};
