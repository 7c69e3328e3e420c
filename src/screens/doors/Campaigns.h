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

// Where the player is, and from where he has come.
NAMED_ENUM(CampaignShowLocation, MainFirstEnter, MainAfterGame, MainAfterLobby, MainAfterTutorial, MainAfterTournament,
           MainAfterLeagues, MainAfterSpinWheel, MainAfterLeagueRefresh, LobbyAfterGame, RiskyLobbyAfterGame,
           Vorid51LobbyAfterGame, MainAfterExpressEvent, HuaweiTournamentPopupAfterLeagueRewardCollected, Game, None)

// What a campaign looks like on the menu's button.
struct OfferButton {
    int32_t Priority = 0; // among the buttons
    QString Emblem;
    QString Title;
    std::optional<Countdown> End; // without one there is something to collect
    QString Condition = {};       // that the player is still to meet

    bool IsReady() const { return !End && Condition.isEmpty(); }
    QString Description() const; // two digits each for hours, minutes and seconds, and no days
};

// What the game offers by itself, one popup at a time.
struct Campaign {
    using Flight = std::optional<Task<void>>; // of chips to the balances; the next popup waits for it

    int32_t Id = 0;
    int32_t Priority = 0;
    bool IsDominating = false; // lower ones are not offered beside it, unless they are always shown
    bool IsAlwaysShown = false;
    std::optional<int32_t> After = {}; // follows the one with this id, and never comes by itself
    std::vector<CampaignShowLocation> Locations = {};
    int32_t LeastLevel = 0; // at the login
    int32_t MostLevel = std::numeric_limits<int32_t>::max();

    std::function<bool()> IsActive = [] { return true; };
    std::function<bool()> MayOpen = [] { return true; };  // by itself; the button opens it whenever it is active
    std::function<Task<Flight>()> Show;                   // ends when its popups have closed
    std::function<std::optional<OfferButton>()> Button{}; // if it ever has one
    std::function<bool()> IsSale = [] { return false; };  // the shop button tells of it
};

// Decides which campaign the player sees, where and in which order. Each room brings its own when it is made:
//
//     _stars = &Campaigns::Instance().Add({.Id = 1013, .Priority = 1, …, .Show = [this] { return Ask(); }});
//
// `Show` is a coroutine that opens its popups by `Present` or `Ask`, one after another.
class Campaigns : public Single<Campaigns> {
public:
    Campaigns(LoginEvents& login, GameService& game);

    const Campaign& Add(Campaign campaign);

    void Arrive(PanelName from, PanelName to); // it is known which place that is
    static bool IsKnownWay(PanelName from, PanelName to);
    void Enter(CampaignShowLocation location);
    Task<void> EnterAfter(CampaignShowLocation location, Task<void> flight); // as soon as it has landed
    void Leave();                                                            // what is open stays, and nothing follows
    CampaignShowLocation Location() const { return _location; }

    void Report(const Campaign& campaign);    // it is ready, and opens if this is its place
    void ShowNext();                          // others have joined
    static Undo HoldBack();                   // for what the player shall see alone; then they go on
    void OpenFirst();                         // the player has closed what he had opened, or has had his turn
    void Refresh() { buttonChanged.Raise(); } // one has begun or ended, or its button is another one

    bool IsOpen() const { return _open; } // also until its chips have landed
    void CloseOpen();                     // for something more important
    Event<> ended;                        // nothing is open any more

    std::optional<OfferButton> Button() const;
    void PressButton();
    Event<> buttonChanged;
    bool HasSale() const;

    // Ends when it has closed, with nothing to wait for; cancelled if it is forced to close.
    Task<Campaign::Flight> Present(std::shared_ptr<Controller> popup);
    Task<Answer> Ask(Question question);
    Event<> closing; // for whoever shows something else

    // What some of them wait for.
    Event<> awardTaken;     // of a tournament
    Event<> giftGamePlayed; // to its end

    bool isQuiet = false;                                    // nothing is offered
    std::function<bool()> isHeldBack = [] { return false; }; // while a link leads the player somewhere

private:
    using Queue = std::vector<const Campaign*>;

    void Begin(std::optional<int32_t> level);
    Task<void> Run(const Campaign* campaign);
    void End(int run);
    Queue Active() const;
    static void Sort(Queue& queue);
    void AddFollowers();
    const Campaign* ButtonsOwner() const;

    std::list<Campaign> _campaigns;
    Queue _queue; // the open one stays in it
    const Campaign* _open = nullptr;
    int _run = 0; // of the open one
    int _holds = 0;
    Timer _afterHold;
    CampaignShowLocation _location = CampaignShowLocation::None;
    std::optional<int32_t> _level; // that the login has told; nothing without a player

public:
    Lifetime lifetime;
};
