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

// The leagues in the menu, and what a press on one leads to: its reward, its screen, or why the player is not in it
// yet. All that it opens closes with the menu.
class LeagueSection {
public:
    LeagueSection(Client& client, Controller& menu);

    std::vector<LeagueCardRow> Cards() const; // none at all without a league for this player
    void Press(int place);
    void OnMenuSeen(); // each time it comes into sight

    Event<> playNowWanted;

private:
    std::vector<MainViewLeagueSectionDetailModel> Slots() const;
    LeagueCardRow CardOf(const MainViewLeagueSectionDetailModel& league) const;
    QString CountdownOf(const MainViewLeagueSectionDetailModel& league) const; // empty for "coming soon"
    void TriggerSeenEvents() const;
    void ReportOpenEvent(const MainViewLeagueSectionDetailModel& league) const;
    Task<void> CollectReward(int32_t eventId, ELeagueEvent kind);
    Task<void> Enter(int32_t eventId, ELeagueEvent kind, ELeagueDirectory from);
    Task<void> ExplainEntry(int32_t eventId, ELeagueEvent kind);

    Client& _client;
    Controller& _menu;
    Timer _seen; // told at most once a second
    bool _isSeenTold = false;
    bool _isCollecting = false;

public:
    Lifetime lifetime;
};
