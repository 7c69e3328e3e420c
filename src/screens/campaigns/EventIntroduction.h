/*
 * Keeps what differs between event introductions as plain data, apart from the flow they share.
 * EventIntroduction registers a campaign for each kind and decides when it may open;
 * EventIntroductionPopup draws one kind with its countdown and remembers the answer. Both hold
 * references instead of copies, so the client and the kinds must outlive them.
 */
#pragma once

#include "game/Client.h"
#include "game/events/LeagueModels.h"
#include "screens/campaigns/IntroductionPopup.h"
#include "screens/doors/Campaigns.h"

// What the introductions differ in.
struct EventKind {
    Campaign Place;
    ELeagueEvent Event = ELeagueEvent::NONE;
    // A pointer to a member, so each check can read the slot from a newly fetched section model.
    MainViewLeagueSectionDetailModel MainViewLeagueSectionModel::* Slot; // the event's place in the menu
    const char* ShownKey;                                                // followed by the player's id
    const char* Counter;                                                 // in reports
    const char* Title;
    const char* Speech;
    const char* Action;
    const char* Art;
    // A plain function pointer: a lambda put here cannot capture anything.
    void (*Enter)();
};

class EventIntroductionPopup : public Popup<IntroductionView> {
public:
    EventIntroductionPopup(Client& client, const EventKind& kind) : _client(client), _kind(kind) {}

    PanelName Panel() const override { return PanelName::ExpressEventTutorialPopupView; }
    static PanelRow Row();

    bool IsAccepted() const { return _isAccepted; }

private:
    void OnViewLoaded() override;
    void OnClosed() override { Track("close"); }
    void ShowTime();
    void Track(const char* deed) const;
    MainViewLeagueSectionDetailModel Model() const;

    Client& _client;
    const EventKind& _kind;
    int32_t _eventId = -1;
    // Finish time, compared with FrameClock's current time.
    std::chrono::milliseconds _end{0};
    Timer _second;
    bool _isAccepted = false;
};

// Invites into an event that has its place in the menu, once a day.
class EventIntroduction {
public:
    explicit EventIntroduction(Client& client);

private:
    void Add(const EventKind& kind);
    bool MayOpen(const EventKind& kind) const;
    Task<Campaign::Flight> Show(const EventKind* kind);
    QString ShownKey(const EventKind& kind) const;

    Client& _client;

public:
    Lifetime lifetime;
};
