/*
 * Tests the campaigns' queue with popups that are mere coroutines, so the test decides when each
 * one closes. Add puts the fixture's Show into a campaign; Show notes the id in shown, keeps the
 * popup in open and waits for Close. What it returns is the flight, whose landing the queue awaits
 * before going on. Single tests fix the rules for rank, followers, reports and places, and a long
 * random run checks that no popup lies over another and that the queue does not get stuck.
 */
#include "screens/doors/Campaigns.h"

#include "engine/ScreenTest.h"
#include "game/connection/GameService.h"

#include <random>

namespace {

using enum CampaignShowLocation;

// Campaigns without panels: each popup closes when the test says so.
class Popups : public ScreenTest {
protected:
    Popups() { LogIn(10); }

    struct Popup {
        int32_t Id;
        int Player;
        TaskSource<void> Closed;
    };

    // Raises the login event directly, without a service. The tests start at level 10, which the
    // level limits of campaigns are measured against.
    void LogIn(int32_t level) {
        ++player;
        WebLoginResponse answer;
        answer.status = true;
        answer.user.level = level;
        login.webLoggedIn.Raise(answer);
    }
    const Campaign& Add(Campaign campaign) {
        const int32_t id = campaign.Id;
        campaign.Show = [this, id] { return Show(id); };
        return campaigns.Add(std::move(campaign));
    }
    // Stands in for a real popup from opening to the end of its flight. The coroutine holds its
    // own shared_ptr, because Close empties open before the waiting task is completed.
    Task<Campaign::Flight> Show(int32_t id) {
        const auto popup = std::make_shared<Popup>(Popup{id, player, {}});
        EXPECT_FALSE(open) << id << " lies over " << open->Id;
        shown.push_back(id);
        open = popup;
        // Ends the subscription with the coroutine, so a later closing event does not reach a
        // popup that is done.
        Lifetime isOpen;
        campaigns.closing.Subscribe(isOpen, [this] { Close(); });
        const Task<void> closed = popup->Closed.GetTask();
        co_await closed;
        // Read when the popup closes, not when it opens; a test can therefore set flight while the
        // popup is up.
        co_return flight;
    }
    void Close(bool isForced = false) {
        // Emptied first, since completing the task can open the next popup at once, and that one
        // sets open again. With nothing open the call does nothing.
        const auto closed = std::exchange(open, nullptr);
        if (closed && isForced)
            closed->Closed.Cancel();
        else if (closed)
            closed->Closed.Set();
    }

    LoginEvents login;
    GameService game;
    // Declared after login and game, which it is built from, and so destroyed before them.
    Campaigns campaigns{login, game};
    std::shared_ptr<Popup> open;
    std::vector<int32_t> shown;
    Campaign::Flight flight;
    int player = 0;

public:
    Lifetime lifetime;
};

using Ids = std::vector<int32_t>;

} // namespace

TEST_F(Popups, ComeOneAfterAnotherByRank) {
    bool isSaleActive = false;
    Add({.Id = 1, .Priority = 1, .Locations = {MainFirstEnter}});
    Add({.Id = 2, .Priority = 5, .IsAlwaysShown = true, .Locations = {MainFirstEnter}});
    Add({.Id = 3, .Priority = 9, .Locations = {MainFirstEnter}});
    Add({.Id = 4, .Priority = 8, .After = 3});
    Add({.Id = 5, .Priority = 7, .IsDominating = true, .Locations = {MainAfterGame}, .IsActive = [&] {
             return isSaleActive;
         }});
    Add({.Id = 6, .Priority = 99, .Locations = {MainFirstEnter}, .MostLevel = 9});
    // Enters a place and closes popups until none follows, returning the ids in order. It relies
    // on the next popup opening within Close, so flight must be empty here.
    const auto all = [this](CampaignShowLocation place) {
        shown.clear();
        campaigns.Enter(place);
        while (open)
            Close();
        return std::exchange(shown, {});
    };
    // 4 has no place of its own and comes behind 3, which it names in After. 6 has the highest
    // priority but is for level 9 at most, and the player has 10.
    EXPECT_EQ(all(MainFirstEnter), (Ids{3, 4, 2, 1}));
    isSaleActive = true; // suppresses lower campaigns though it is not shown here
    // The sale has priority 7: 3 and 4 rank above it, 2 is lower but IsAlwaysShown, and so just 1
    // drops out.
    EXPECT_EQ(all(MainFirstEnter), (Ids{3, 4, 2}));
    EXPECT_EQ(all(MainAfterGame), (Ids{5}));
    campaigns.isHeldBack = [] { return true; };
    EXPECT_EQ(all(MainAfterGame), Ids());
}

TEST_F(Popups, WaitForTheChipsOfTheLastOne) {
    bool isBought = false;
    Add({.Id = 1, .Priority = 2, .Locations = {MainFirstEnter}, .IsActive = [&] { return !isBought; }});
    Add({.Id = 2, .Priority = 1, .Locations = {MainFirstEnter}});
    TaskSource<void> landed;
    flight = landed.GetTask();
    campaigns.Enter(MainFirstEnter);
    // The campaign turns inactive while its popup is still up, as after a purchase. Neither this
    // nor OpenFirst may let the second one in before the chips land.
    isBought = true;
    campaigns.OpenFirst(); // called when the campaign's panel has closed
    Close();
    EXPECT_TRUE(campaigns.IsOpen()) << "a campaign is open until its chips have landed";
    EXPECT_EQ(shown, Ids{1});
    landed.Set();
    EXPECT_EQ(shown, (Ids{1, 2}));

    TaskSource<void> never;
    flight = never.GetTask();
    Close();
    EXPECT_TRUE(campaigns.IsOpen());
    // A flight that does not end must not block the queue for good: after 8 seconds it counts as
    // over.
    for (int second = 0; second < 8; ++second)
        clock.Advance(1s);
    EXPECT_FALSE(campaigns.IsOpen());
}

TEST_F(Popups, ThatGetReadyOpenWhereTheyBelong) {
    // MayOpen keeps it from opening on entry, while a report opens it regardless, provided the
    // player is at one of its places.
    const Campaign& gift =
        Add({.Id = 1, .Priority = 1, .Locations = {MainFirstEnter}, .MayOpen = [] { return false; }});
    Add({.Id = 2, .Priority = 0, .After = 1});
    campaigns.Report(gift);
    EXPECT_EQ(shown, Ids()) << "the player is at no place yet";
    campaigns.Enter(MainFirstEnter);
    EXPECT_EQ(shown, Ids());
    campaigns.Report(gift);
    EXPECT_EQ(shown, Ids{1});
    // Reported while 1 is open, so it has to wait. Its priority of 5 does not put it before the
    // follower, which has 0.
    campaigns.Report(Add({.Id = 3, .Priority = 5, .Locations = {MainFirstEnter}}));
    Close();
    EXPECT_EQ(shown, (Ids{1, 2})) << "the follower comes right after its campaign";
    Close();
    EXPECT_EQ(shown, (Ids{1, 2, 3}));
    // Reported again while 3 is open, so it waits; leaving the place drops it, and closing 3
    // brings nothing more.
    campaigns.Report(gift);
    campaigns.Leave();
    Close();
    EXPECT_EQ(shown, (Ids{1, 2, 3}));
    EXPECT_FALSE(campaigns.IsOpen());
}

TEST_F(Popups, ThatOutliveTheirPlaceHoldNobodyBack) {
    Add({.Id = 1, .Priority = 2, .Locations = {Game}});
    Add({.Id = 2, .Priority = 1, .Locations = {MainAfterGame}});
    campaigns.Enter(Game);
    campaigns.Leave();
    campaigns.Enter(MainAfterGame);
    // Popup 1 outlives its place and still may not be covered; the new place's campaign is kept
    // waiting and opens when it closes.
    EXPECT_EQ(shown, Ids{1});
    Close();
    EXPECT_EQ(shown, (Ids{1, 2}));
}

// OKEY_ORDERS=10000 for the long run.
TEST_F(Popups, NeverLieOverEachOtherNorHoldTheQueue) {
    const int orders = std::max(qEnvironmentVariableIntValue("OKEY_ORDERS"), 200);
    // The fixed seed gives the same sequence in each run with the same number of orders, so a
    // failure can be repeated.
    std::mt19937 random(5);
    // Gives a number from 0 to end - 1; end must not be 0.
    const auto any = [&](size_t end) { return random() % end; };
    std::vector<const Campaign*> all;
    std::array<bool, 25> isActive{};
    for (int32_t i = 0; i < std::ssize(isActive); ++i) {
        std::vector<CampaignShowLocation> places;
        for (int place = 0; place < 4; ++place)
            places.push_back(static_cast<CampaignShowLocation>(any(EnumNames(MainAfterGame).size())));
        // The addresses are kept for later reports, so they must stay valid while more campaigns
        // are added. After may name the campaign itself, one not yet added or a ring of followers,
        // which the queue has to survive.
        all.push_back(&Add({.Id = i,
                            .Priority = static_cast<int32_t>(any(10)),
                            .IsDominating = any(4) == 0,
                            .IsAlwaysShown = any(2) == 0,
                            .After = any(6) == 0 ? std::optional(static_cast<int32_t>(any(25))) : std::nullopt,
                            .Locations = places,
                            .LeastLevel = any(4) == 0 ? 5 : 0,
                            .IsActive = [&isActive, i] { return isActive.at(static_cast<size_t>(i)); }}));
    }
    for (int order = 0; order < orders && !HasFailure(); ++order) {
        // Keeps the sources of unfinished flights until the order is over. None of them is ever
        // set, so the queue gets past them by its time limit or by another event.
        std::vector<std::unique_ptr<TaskSource<void>>> flights;
        for (int step = 0; step < 40; ++step) {
            // Campaigns turn active or inactive between steps, also while they are open or
            // waiting.
            isActive.at(any(isActive.size())) = any(2) == 0;
            switch (any(9)) {
            case 0:
            case 1:
                campaigns.Enter(static_cast<CampaignShowLocation>(any(EnumNames(MainAfterGame).size())));
                break;
            case 2:
                campaigns.Leave();
                break;
            case 3:
                campaigns.Report(*all.at(any(all.size())));
                break;
            case 4:
                // After the connection is lost the popup is cancelled rather than closed, so the
                // queue must also cope with a Show that ends without a result.
                game.OnDisconnected.Raise();
                Close(true);
                break;
            case 5:
                LogIn(static_cast<int32_t>(any(10)));
                // The new login must itself raise the closing event, as nothing here calls Close.
                EXPECT_FALSE(open) << "a popup of the former player";
                break;
            case 6:
                campaigns.CloseOpen();
                break;
            case 7:
                // Half of the closings have no flight, the others one that does not land.
                flight.reset();
                if (any(2) == 0)
                    flight = flights.emplace_back(std::make_unique<TaskSource<void>>())->GetTask();
                Close();
                break;
            default:
                clock.Advance(std::chrono::seconds(any(4)));
            }
        }
        // Brings the queue to rest: no place for new popups, the last one closed, and 8 seconds
        // for its flight. Whatever is still open then is stuck.
        campaigns.Leave();
        Close();
        for (int second = 0; second < 8; ++second)
            clock.Advance(1s);
        EXPECT_FALSE(campaigns.IsOpen());
        EXPECT_FALSE(open);
    }
}
