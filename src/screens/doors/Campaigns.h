#pragma once

#include "engine/panels/PanelName.h"
#include "engine/popups/Question.h"
#include "game/player/LoginEvents.h"
#include "sdk/core/Countdown.h"
#include "sdk/core/Single.h"
#include "sdk/core/Timer.h"
#include "sdk/core/Undo.h"

#include <limits>
#include <list>

class Controller;
class GameService;

// Where the player is, and where the player came from.
NAMED_ENUM(CampaignShowLocation, MainFirstEnter, MainAfterGame, MainAfterLobby, MainAfterTutorial, MainAfterTournament,
           MainAfterLeagues, MainAfterSpinWheel, MainAfterLeagueRefresh, LobbyAfterGame, RiskyLobbyAfterGame,
           Vorid51LobbyAfterGame, MainAfterExpressEvent, HuaweiTournamentPopupAfterLeagueRewardCollected, Game, None)

// What a campaign looks like on the menu's button.
struct OfferButton {
    int32_t Priority = 0; // among the buttons of all campaigns
    QString Emblem;
    QString Title;
    std::optional<Countdown> End; // without an end there is something to collect
    QString Condition = {};       // what the player must do first

    bool IsReady() const { return !End && Condition.isEmpty(); }
    QString Description() const; // the rest as hh:mm:ss, without days
};

// Something that the game offers without being asked, one popup at a time.
struct Campaign {
    using Flight = std::optional<Task<void>>; // of chips to the balances; the next popup waits for that

    int32_t Id = 0; // free from 1025 on; two offers share 1003 on purpose
    int32_t Priority = 0;
    bool IsDominating = false; // suppresses campaigns of lower priority that are not always shown
    bool IsAlwaysShown = false;
    std::optional<int32_t> After = {}; // follows the campaign with this id, and never comes on its own
    std::vector<CampaignShowLocation> Locations = {};
    int32_t LeastLevel = 0; // of the player at the login
    int32_t MostLevel = std::numeric_limits<int32_t>::max();

    std::function<bool()> IsActive = [] { return true; };
    std::function<bool()> MayOpen = [] { return true; };  // by itself; its button opens it whenever it is active
    std::function<Task<Flight>()> Show;                   // ends when the campaign's popups have closed
    std::function<std::optional<OfferButton>()> Button{}; // empty if it never has a button
    std::function<bool()> IsSale = [] { return false; };  // if so, the store's button says so
};

// Decides which campaign the player sees, where and in which order. Each module adds its own at the start:
//
//     _stars = &Campaigns::Instance().Add({.Id = 1013, .Priority = 1, …, .Show = [this] { return Ask(); }});
//
// `Show` is a coroutine that opens its popups by `Present` or `Ask`, one after another.
class Campaigns : public Single<Campaigns> {
public:
    Campaigns(LoginEvents& login, GameService& game);

    const Campaign& Add(Campaign campaign);

    void Arrive(PanelName from, PanelName to); // does nothing if no place belongs to this way
    static bool IsKnownWay(PanelName from, PanelName to);
    void Enter(CampaignShowLocation location);
    Task<void> EnterAfter(CampaignShowLocation location, Task<void> flight); // once the chips of `flight` have landed
    void Leave();                                                            // an open popup stays, but nothing follows
    CampaignShowLocation Location() const { return _location; }

    void Report(const Campaign& campaign);    // the campaign is ready, and opens if this is its place
    void ShowNext();                          // call it when other campaigns have become active
    static Undo HoldBack();                   // while the player should see something else undisturbed
    void OpenFirst();                         // call it when the player has closed a screen
    void Refresh() { buttonChanged.Raise(); } // a campaign has begun or ended, or its button has changed

    bool IsOpen() const { return _open; } // true until the campaign's chips have landed
    void CloseOpen();                     // for something more important
    Event<> ended;                        // no campaign is open any more

    std::optional<OfferButton> Button() const;
    void PressButton();
    Event<> buttonChanged;
    bool HasSale() const;

    // Ends when the popup has closed, without a flight to wait for; cancelled if it is forced to close. What comes by
    // itself waits until then, so the popup asks its own questions by `Controller::Ask`.
    Task<Campaign::Flight> Present(std::shared_ptr<Controller> popup);
    Task<Answer> Ask(Question question);
    Event<> closing;                                // the open popup must close: something else comes
    bool IsCutShort() const { return _isCutShort; } // so nothing more opens, and each question is answered `Closed`

    // Some campaigns wait for these:
    Event<> awardTaken;     // of a tournament
    Event<> giftGamePlayed; // a game that was given as a gift has ended

    bool isQuiet = false;                                    // no campaign is offered
    std::function<bool()> isHeldBack = [] { return false; }; // while a link leads the player to a screen

private:
    using Queue = std::vector<const Campaign*>;

    void Begin(std::optional<int32_t> level);
    Task<void> OpenLater();
    Task<void> Run(const Campaign* campaign);
    void End(int run);
    Queue Active() const;
    static void Sort(Queue& queue);
    void AddFollowers();
    const Campaign* ButtonsOwner() const;

    std::list<Campaign> _campaigns;
    Queue _queue; // the open campaign stays in it
    const Campaign* _open = nullptr;
    int _run = 0; // number of the open campaign's showing; an older one is ignored
    int _holds = 0;
    bool _isWaiting = false;  // until the player is free
    bool _isCutShort = false; // the latest campaign, by `CloseOpen`
    Timer _afterHold;
    CampaignShowLocation _location = CampaignShowLocation::None;
    std::optional<int32_t> _level; // at the login; nothing without a player

public:
    Lifetime lifetime;
};
