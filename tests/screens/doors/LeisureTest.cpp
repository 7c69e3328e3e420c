#include "screens/doors/Leisure.h"

#include "app/Journey.h"
#include "game/connection/GameService.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/ProfileMessages.h"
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
