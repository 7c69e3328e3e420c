#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/events/LeagueModels.h"

// A league as the menu shows it; see EventCard.qml.
struct LeagueCardRow {
    QString Emblem;
    QString Title;
    QString Info;
    bool IsCounting = false; // Info is a countdown
    QString Action;
    bool HasReward = false;
    bool IsOpen = false;

    bool operator==(const LeagueCardRow&) const = default;
    FIELDS(Emblem, Title, Info, IsCounting, Action, HasReward, IsOpen)
};

// The leagues in the menu. A press on a league opens its reward or its screen, or explains why the player is not in it
// yet. All that opens here closes with the menu.
class LeagueSection {
public:
    LeagueSection(Client& client, Controller& menu);

    std::vector<LeagueCardRow> Cards() const; // empty if there is no league for this player
    void Press(int place);
    void OnMenuSeen(); // call it each time the menu appears

    Event<> playNowWanted;

private:
    std::vector<MainViewLeagueSectionDetailModel> Slots() const;
    LeagueCardRow CardOf(const MainViewLeagueSectionDetailModel& league) const;
    QString CountdownOf(const MainViewLeagueSectionDetailModel& league) const; // empty: "coming soon"
    void TriggerSeenEvents() const;
    void ReportOpenEvent(const MainViewLeagueSectionDetailModel& league) const;
    Task<void> CollectReward(int32_t eventId, ELeagueEvent kind);
    Task<void> Enter(int32_t eventId, ELeagueEvent kind, ELeagueDirectory from);
    Task<void> ExplainEntry(int32_t eventId, ELeagueEvent kind);

    Client& _client;
    Controller& _menu;
    Timer _seen; // limits the reports to one a second
    bool _isSeenTold = false;
    bool _isCollecting = false;

public:
    Lifetime lifetime;
};
