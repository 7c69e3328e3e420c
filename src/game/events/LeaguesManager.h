#pragma once

#include "game/events/LeaguesAnalytics.h"
#include "game/foundation/web/FortuneTellerRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/player/LoginEvents.h"
#include "sdk/core/Timer.h"

class CurrentUser;

// Whether the chips of a season have been paid, and how many.
struct LeagueClaim {
    bool IsPaid = false;
    int64_t Chips = 0;
};

// The events in which players are ranked: those that run, those to come, and those whose reward waits. They come with
// the login and go on by the clock. An id is that of one season of an event.
class LeaguesManager {
public:
    LeaguesManager(LoginEvents& login, WebService& web, const CurrentUser& user);

    // Raised after all have moved on: a handler may ask for everything.
    Event<int32_t, ELeagueEvent> OnEventStarted;
    Event<int32_t, ELeagueEvent> OnEventFinished;
    // Raise it to have a league opened in the menu.
    Event<int32_t, ELeagueEvent, ELeagueDirectory> OnLeagueRedirection;

    // The fortune teller's events share the menu with the leagues. Unset, there are none.
    std::function<Task<std::optional<FortuneTellerSummaryModel>>()> fortuneTellerSummary;

    LeaguesAnalytics analytics{*this};

    bool HasLeagueActive(int32_t eventId) const;       // it runs or is announced
    bool HasLeagueEventStarted(int32_t eventId) const; // false for an unknown event
    bool HasLeagueEventFinished(int32_t eventId) const { return !GetLeagueSummaryModel(eventId); } // or never began
    std::chrono::milliseconds StartTime(int32_t eventId) const;  // on the frame clock; 0 if it runs
    std::chrono::milliseconds FinishTime(int32_t eventId) const; // the same; 0 unless it runs
    std::chrono::milliseconds TimeLeft(int32_t eventId) const;   // from now to its end, or 0
    bool AmIParticipatedToEvent(int32_t eventId) const;
    int32_t GetCurrentEventId(ELeagueEvent kind) const; // the first that runs; -1 for none
    const LeagueCurrentEventSummaryModel* GetLeagueSummaryModel(int32_t eventId) const; // null unless it runs
    const LeagueClaimableCompletedEventModel* GetAClaimableCompletedEventModel() const; // the first; null for none
    const std::vector<LeagueClaimableCompletedEventModel>& GetClaimableCompletedEventModels() const {
        return _claimableCompletedEventModels;
    }
    std::optional<int32_t> GetClaimableEventId(ELeagueEvent kind) const;
    bool IsClaimable(int32_t eventId) const;

    const LeagueDetailsModel* GetDetails(int32_t eventId) const; // of the event asked for last
    const LeagueRewardPopupModel* GetLeagueRewardPopupModel(int32_t eventId) const;

    MainViewLeagueSectionDetailModel GetSectionDetail(ELeagueEvent kind) const;
    MainViewLeagueSectionModel GetMainViewLeagueSectionModel() const;

    Task<bool> SendFetchLeaguesDataRequest(); // false if the old ones are still all that is known
    Task<bool> SendLeagueDetailRequest(int32_t eventId, ELeagueEvent kind); // false if there are no details
    Task<std::optional<LeagueRewardPopupModel>> FetchLeagueRewardPopupModel(int32_t eventId, ELeagueEvent kind);
    Task<LeagueClaim> SendLeagueClaimBonusRequest(int32_t eventId, ELeagueEvent kind);
    Task<std::optional<std::vector<LeagueUser>>> GetChampsListModel(int32_t eventId, ELeagueEvent kind); // by rank
    Task<std::optional<AdditionalLeagueData>> SendUserLeagueAdditionalDataRequest(int32_t eventId, int64_t tableId);

private:
    void Clear();
    void HandleLeaguesSummaryResponse(const FetchLeaguesDataResponse& answer);
    void AddFortuneTeller(const FortuneTellerSummaryModel& summary);
    void HandleLeagueClaimableBonusResponse(int32_t eventId, ELeagueEvent kind,
                                            const LeagueClaimableBonusResponse& answer);
    void HandleLeagueDetailResponse(int32_t eventId, ELeagueEvent kind, const LeagueDetailResponse& answer);
    const LeagueUpcomingEventModel* GetUpcoming(int32_t eventId) const;
    bool HasUnclaimedRewardAndNewEventNotStarted(ELeagueEvent kind) const;
    MainViewLeagueSectionDetailModel GetPrivilegedEvent(ELeagueEvent first, ELeagueEvent second) const;
    void FollowEvents();
    void WaitForNextEvent();

    WebService& _web;
    const CurrentUser& _user;
    std::vector<LeagueCurrentEventSummaryModel> _currentEventSummaryModels;
    std::vector<LeagueUpcomingEventModel> _upcomingEventModels;
    std::vector<LeagueClaimableCompletedEventModel> _claimableCompletedEventModels;
    std::map<int32_t, LeagueRewardPopupModel> _rewardPopupModels;
    std::optional<LeagueDetailsModel> _details;
    Timer _next; // when an event begins or ends

public:
    Lifetime lifetime;
};
