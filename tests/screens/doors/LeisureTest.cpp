#include "screens/doors/Leisure.h"

#include "app/Journey.h"
#include "game/connection/GameService.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/ProfileMessages.h"
#include "game/messages/TableMessages.h"
#include "game/store/BillingManager.h"
#include "game/store/ProductInventory.h"
#include "screens/doors/PurchaseDoor.h"
#include "screens/links/DeepLinker.h"
#include "screens/table/felt/TableView.h"
#include "standin/game/AutoPlayer.h"

namespace {

// A message that comes while the player is at a table: what leads to it in the menu, and at the table.
struct LateNews {
    const char* Name;
    std::function<void(Application&)> Before = [](Application&) {};
    std::function<void(Application&)> AtTable = [](Application&) {};

    friend void PrintTo(const LateNews& news, std::ostream* out) { *out << news.Name; }
};

class Seated : public Journey {
protected:
    Seated() : Journey({.StartTime = 1s, .CompanionTime = 50ms, .InvitationTime = 24h, .Seed = 3}) {}

    PlayerRack& Rack() { return *Find<TableView>(Root())->GetTable()->GetPlayerRack(); }
    bool IsTurn() { return Sees<TableView>() && Find<TableView>(Root())->GetTable() && Rack().IsOnTurn(); }
    template <class Condition> void PlayUntil(Condition condition) {
        WaitFor([&] {
            if (condition())
                return true;
            if (IsTurn())
                AutoPlayer::PlayOn(*Find<TableView>(Root())->GetTable());
            return false;
        });
    }
    void DismissNews() {
        Play(500ms);
        DismissMessage();
        Play(500ms);
    }
};

class NewsAtATable : public Seated, public testing::WithParamInterface<LateNews> {};

const std::vector<LateNews> allNews{
    {.Name = "Friendship",
     .AtTable =
         [](Application& application) {
             application.standin.games.TellAll(AddFriendResponse{{}, 1, Friend{.UserId = "-7", .Name = "Ayşe"}});
         }},
    {.Name = "Frame",
     .AtTable =
         [](Application& application) {
             application.standin.games.TellAll(ProfileFrameEarnedResponse{{}, {}, "", 1});
         }},
    {.Name = "Gift",
     .Before =
         [](Application& application) {
             application.standin.games.refusals.Add("gift/by_link/collect:late=12:once");
             DeepLinker::Instance().Receive("halvard-pellora://gift_by_link?eventId=1&token=won");
         }},
    {.Name = "Purchase", .Before = [](Application& application) {
         application.standin.games.shop = Shop::Cash;
         PurchaseDoor::Instance().Buy(application.client.products.DefaultProducts().front());
         for (int second = 0; second < 90 && !application.client.billing.HasRetriedTransactionInQueue(); ++second)
             Frame(1s);
     }}};

struct InTheMenu : Journey {};

// Somebody who tells the player something, and may be gone before it can be read.
struct Teller {
    Task<Answer> Tell(const char* text) { return Leisure::Ask(*this, Question::Success(text)); }
    Task<Campaign::Flight> AskTwice() {
        for (const char* text : {"first", "second"})
            answers.push_back(co_await Campaigns::Instance().Ask(Question::Success(text)));
        co_return std::nullopt;
    }

    std::vector<Answer> answers;
    Lifetime lifetime;
};

} // namespace

TEST_F(InTheMenu, AnOfferThatWaitsForTheStarComesWhenItGoes) {
    const Campaign& offer = Campaigns::Instance().Add(
        {.Id = 1,
         .Priority = 5'000,
         .IsDominating = true,
         .Locations = {CampaignShowLocation::MainFirstEnter},
         .Show = [] { return Campaigns::Instance().Present(Make<MessagePopup>(Question::Success("offer"))); }});
    Undo star = application.loading.Show();
    OfferCampaigns(CampaignShowLocation::MainFirstEnter);
    Campaigns::Instance().Report(offer);
    Play(1s);
    EXPECT_FALSE(Sees<MessageView>()) << "it would cover whatever the player waits for";
    star = {};
    Play(500ms);
    EXPECT_TRUE(Sees<MessageView>());
}

TEST_F(InTheMenu, NothingIsAskedAfterTheOffersWereClosed) {
    Teller teller;
    Campaigns::Instance().Add({.Id = 1,
                               .Priority = 5'000,
                               .IsDominating = true,
                               .Locations = {CampaignShowLocation::MainFirstEnter},
                               .Show = [&teller] { return teller.AskTwice(); }});
    for (const bool isWaiting : {false, true}) {
        SCOPED_TRACE(isWaiting);
        OfferCampaigns(CampaignShowLocation::MainFirstEnter);
        Play(500ms);
        ASSERT_TRUE(Sees<MessageView>());
        Undo star;
        if (isWaiting) {
            DismissMessage();
            star = application.loading.Show(); // the second question has to wait
        }
        Play(500ms);
        Campaigns::Instance().CloseOpen();
        star = {};
        Play(1s);
        EXPECT_FALSE(Sees<MessageView>());
        EXPECT_EQ(std::exchange(teller.answers, {}).back(), Answer::Closed);
        EXPECT_FALSE(Campaigns::Instance().IsOpen());
    }
}

TEST_F(InTheMenu, MessagesComeOneAfterTheOtherWhoeverGoesMeanwhile) {
    const auto seen = [this] { return Sees<MessageView>() ? Find<MessageView>(Root())->Message() : QString(); };
    Teller teller;
    auto owner = std::make_unique<Teller>();
    Undo star = application.loading.Show();
    owner->Tell("1");
    teller.Tell("2");
    owner->Tell("3");
    teller.Tell("4");
    teller.Tell("5");
    star = {};
    Play(500ms);
    EXPECT_EQ(Count<MessageView>(Root()), 1);
    EXPECT_EQ(seen(), QString("1"));
    owner.reset(); // what is open stays until it is read
    Play(500ms);
    EXPECT_EQ(Count<MessageView>(Root()), 1);
    EXPECT_EQ(seen(), QString("1"));
    for (const char* next : {"2", "4"}) {
        DismissMessage();
        Play(500ms);
        EXPECT_EQ(Count<MessageView>(Root()), 1);
        EXPECT_EQ(seen(), QString(next));
    }
    application.standin.games.DropConnections();
    Play(1s);
    Tap("reconnect");
    WaitFor([this] { return application.tileTransition.IsActive(); });
    WaitFor([this] { return Sees<MainView>() && !application.tileTransition.IsActive(); });
    Play(500ms);
    EXPECT_EQ(seen(), QString("5"));
    TakeLog();
}

TEST_F(Seated, WhatWasPaidIsToldThoughHeLeavesTheTable) {
    allNews.back().Before(application);
    Play(1s);
    Campaigns::Instance().isQuiet = false;
    DismissNews(); // that the payment is still open
    Tap("ui_menu_play_now");
    PlayUntil([this] { return !IsTurn() && Sees<MessageView>(); });
    WaitFor([this] { return IsTurn() && !Sees<MessageView>(); });
    application.client.game.Send(LeaveTableRequest{true});
    WaitFor([this] { return Sees<MainView>() && !application.transition.IsActive(); });
    Play(1s);
    EXPECT_TRUE(Sees<MessageView>());
    TakeLog();
}

TEST_F(Seated, MessagesThatHaveWaitedForHisTurnComeOneAfterTheOther) {
    Tap("ui_menu_play_now");
    WaitFor([this] { return IsTurn(); });
    for (const char* name : {"Ayşe", "Can"})
        application.standin.games.TellAll(AddFriendResponse{{}, 1, Friend{.UserId = name, .Name = name}});
    application.standin.games.TellAll(ProfileFrameEarnedResponse{{}, {}, "", 1});
    Play(400ms);
    std::set<QString> seen;
    for (int turn = 0; turn < 3; ++turn) {
        PlayUntil([this] { return !IsTurn() && Sees<MessageView>(); });
        Play(50ms);
        EXPECT_EQ(Count<MessageView>(Root()), 1);
        seen.insert(Find<MessageView>(Root())->Message());
        WaitFor([this] { return IsTurn() && !Sees<MessageView>(); });
    }
    EXPECT_EQ(seen.size(), 3) << "what stays unread keeps nothing else back";
    TakeLog();
}

INSTANTIATE_TEST_SUITE_P(, NewsAtATable, testing::ValuesIn(allNews), [](const auto& row) { return row.param.Name; });

TEST_P(NewsAtATable, MakeWayForHisTurn) {
    GetParam().Before(application);
    Play(1s);
    Campaigns::Instance().isQuiet = false;
    if (Sees<MessageView>()) // that a payment is still open
        DismissNews();
    Tap("ui_menu_play_now");
    WaitFor([this] { return IsTurn(); });
    GetParam().AtTable(application);
    Play(400ms);
    EXPECT_FALSE(Sees<MessageView>());
    for (int turn = 0; turn < 3; ++turn) {
        PlayUntil([this] { return !IsTurn() && Sees<MessageView>(); });
        WaitFor([this] { return IsTurn(); });
        Play(400ms);
        EXPECT_FALSE(Sees<MessageView>()) << "it would take the press on the draw pile";
    }
    PlayUntil([this] { return !IsTurn() && Sees<MessageView>(); });
    DismissNews();
    PlayUntil([this] { return IsTurn(); });
    PlayUntil([this] { return !IsTurn(); });
    Play(1s);
    EXPECT_FALSE(Sees<MessageView>()) << "it was read";
    TakeLog();
}

TEST_F(Seated, AGiftIsToldThoughTheConnectionWasLostInHisTurn) {
    application.standin.games.refusals.Add("gift/by_link/collect:late=12:once");
    DeepLinker::Instance().Receive("halvard-pellora://gift_by_link?eventId=1&token=won");
    Tap("ui_menu_play_now");
    PlayUntil([this] { return IsTurn() && application.clock.Now() > 14s; });
    Play(1s);
    EXPECT_FALSE(Sees<MessageView>());
    LogInAgain();
    WaitFor([this] { return IsTurn() && !application.tileTransition.IsActive(); });
    Play(1s);
    EXPECT_FALSE(Sees<MessageView>());
    PlayUntil([this] { return !IsTurn() && Sees<MessageView>(); });
    EXPECT_TRUE(Find<MessageView>(Root())->Message().contains("2.500"));
    DismissNews();
    TakeLog();
}
