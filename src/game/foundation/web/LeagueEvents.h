#pragma once

#include "game/foundation/web/EventRecords.h"

#include <chrono>

// The timed events in which players are ranked.

NAMED_ENUM(ELeagueEvent, SPIN_WHEEL, VORID51, CHAMPIONSHIPS_101, RUDOV101, EXPRESS101, FORTUNE_TELLER, NONE)

// Times of events are those of the frame clock.
struct LeagueCurrentEventSummaryModel {
    int32_t Id = 0;
    QString Name;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
    std::chrono::milliseconds FinishTime{0};
    bool AmIParticipated = false;
    int32_t SegmentId = 0;
    ::EventRule EventRule;
};

struct LeagueUpcomingEventModel {
    int32_t Id = 0;
    QString Name;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
    std::chrono::milliseconds StartTime{0};
    std::chrono::milliseconds FinishTime{0};
    ::EventRule EventRule;
};

struct LeagueClaimableCompletedEventModel {
    int32_t Id = 0;
    QString Name;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
};
