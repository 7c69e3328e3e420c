#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/events/LeagueModels.h"
#include "screens/doors/Campaigns.h"

// What tells the introductions apart.
struct EventKind {
    Campaign Place;
    ELeagueEvent Event = ELeagueEvent::NONE;
    MainViewLeagueSectionDetailModel MainViewLeagueSectionModel::* Slot; // of the menu, which it must have
    const char* ShownKey;                                                // and the player's id
    const char* Counter;                                                 // in reports
    const char* Title;
    const char* Speech;
    const char* Action;
    const char* Art;
    void (*Enter)();
};

class EventIntroductionView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)
    Q_PROPERTY(QString speech MEMBER _speech NOTIFY changed)
    Q_PROPERTY(QString action MEMBER _action NOTIFY changed)
    Q_PROPERTY(QString art MEMBER _art NOTIFY changed)
    Q_PROPERTY(QString timeLeft MEMBER _timeLeft NOTIFY changed)

public:
    void Show(const EventKind& kind, std::chrono::seconds rest);

Q_SIGNALS:
    void changed();
    void accepted();

private:
    QString _title;
    QString _speech;
    QString _action;
    QString _art;
    QString _timeLeft;
};

class EventIntroductionPopup : public Popup<EventIntroductionView> {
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
