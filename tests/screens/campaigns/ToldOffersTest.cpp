#include "app/Journey.h"
#include "debug/AdPages.h"
#include "game/connection/GameService.h"
#include "game/lobby/PlayedGames.h"
#include "game/messages/GameMessages.h"
#include "game/messages/TableMessages.h"
#include "game/player/CurrentUser.h"
#include "game/player/ExperimentService.h"
#include "game/player/analytics/Analytics.h"
#include "game/store/ProductInventory.h"
#include "screens/campaigns/DailyBonusPopup.h"
#include "screens/campaigns/OfferPopup.h"
#include "screens/doors/ReminderFacts.h"
#include "screens/doors/VideoDoor.h"
#include "screens/table/felt/TableView.h"
#include "support/StoppedClock.h"

namespace {

using enum CampaignShowLocation;

// One row of the table: what leads to an offer, what its popup must say, and what buying it must
// leave behind. Word steers both Words and Come, so a new row whose offer needs its own trigger
// also needs a branch there.
struct ToldOffer {
    const char* Word; // behind `./play --campaign`
    const char* Shown;
    const char* Price; // which is pressed
    const char* Product;
    // Written as the account's gain, chips first: \"200000 10\" is 200.000 chips and 10 tickets. A
    // gift collected afterwards is included, so it can exceed the amount in Report.
    const char* Bought;   // what has come, in chips and tickets
    const char* Campaign; // as reports call it
    // False for offers whose popup adds no \"see\" line; their click and purchase are still
    // expected.
    bool IsSeenReported;
    const char* Report; // of the purchase

    friend void PrintTo(const ToldOffer& offer, std::ostream* out) { *out << offer.Word; }
};

// Each offer comes after the deed to which it belongs, says what it brings, and sells just that.
class EachOffer : StoppedClock, public Journey, public testing::WithParamInterface<ToldOffer> {
protected:
    // StoppedClock is the first base, so it is constructed before Journey starts the game. The
    // wait for the products ends before any test body runs, as the offers' prices and purchases
    // depend on them.
    EachOffer()
        : Journey({.StartTime = 1s, .CompanionTime = 50ms, .InvitationTime = 24h, .Seed = 5, .Words = Words()}) {
        WaitFor([this] { return application.client.products.ProductsLoaded(); });
    }

    // Static, because it runs for the base's constructor argument, when the fixture's own members
    // don't exist yet. GetParam is static too and can be used here.
    static std::map<std::pair<QString, QString>, QString> Words() {
        const QString word = GetParam().Word;
        // Except in the \"bonus\" row the daily bonus is still \"coming\", so its popup does not
        // stand before the offer under test.
        std::map<std::pair<QString, QString>, QString> words{{{"event", "bonus"}, word == "bonus" ? "" : "coming"},
                                                             {{"campaign", word}, ""},
                                                             {{"player", "level"}, "8"},
                                                             {{"player", "package"}, "none"}};
        if (word == "giftgame")
            words[{"ads", "videos"}] = "";
        if (word == "adfree")
            words[{"ads", "cancelled"}] = "";
        return words;
    }

    // Plays what must happen before the offer of this word and returns with its popup open. Words
    // without a branch of their own, such as \"auto\" or \"sunday\", come at the first entry to
    // the main menu. \"bonus\" takes that way too, but its offer follows the daily bonus, which
    // has to be claimed first.
    void Come(const QString& word) {
        if (word == "chip") {
            // The end of the game has to reach the client before the menu is entered as after a
            // game; the short play lets the message be handled.
            Server().TellAll(LeaveTableResponse{{}, "CLIENT_REQUEST", ServerGameType::Default});
            Play(100ms);
            OfferCampaigns(MainAfterGame);
        } else if (word == "ticket") {
            // Raised before the menu is entered, as the ticket offer follows a tournament's award.
            Campaigns::Instance().awardTaken.Raise();
            OfferCampaigns(MainAfterTournament);
        } else if (word == "giftgame") {
            PlayAGiftGame();
        } else if (word == "adfree") {
            SeeAnAd();
        } else {
            OfferCampaigns(MainFirstEnter);
        }
        if (word == "bonus")
            TakeTheBonus();
        WaitFor([this] { return Sees<OfferView>(); });
        Play(2s); // until its time has begun to run
        Look();
    }

    GameServer& Server() { return application.standin.games; }
    Account& Me() { return *application.standin.accounts.Find(application.client.user.UserId.toLongLong()); }

private:
    // Plays one game opened by a video and leaves the table as its winner. Unlike the other ways
    // it does not call OfferCampaigns: the campaigns are let loose and the real way back to the
    // menu brings the offer.
    void PlayAGiftGame() {
        WaitFor([] { return VideoDoor::Instance().isReady(); });
        Tap("ui_menu_watch_and_play");
        // The result below goes to the tables, so a round must be running there, not just the
        // table be in view.
        WaitFor([this] { return Sees<TableView>() && Server().Tables().front()->GetRound(); });
        Play(1s);
        Server().TellAll(GameResultResponse{{}, 60, {{.UserId = application.client.user.UserId, .IsWinner = true}}});
        Play(1s);
        // Must come before the request to leave, or the arrival in the menu would find the
        // campaigns still quiet.
        Campaigns::Instance().isQuiet = false;
        application.client.game.Send(LeaveTableRequest{true});
    }
    // Lets the start ad come and go, then makes another one appear after a game. It returns while
    // that second ad is still up; Come's wait for the OfferView covers the time until it is gone.
    void SeeAnAd() {
        WaitFor([this] { return Sees<AdPageView>(); }); // the start ad
        WaitFor([this] { return !Sees<AdPageView>(); });
        Play(3s);
        // The cap and the record of played games are set before the table is left, so that they
        // are in place when the menu is entered after the game.
        application.client.experiments.GameConfigExperiment.AdFreePopUpDailyCap = 2;
        Prefs& prefs = application.client.prefs;
        prefs.SetLong(PlayedGames::firstTimeKey, QDateTime::currentSecsSinceEpoch());
        prefs.SetInt(PlayedGames::countKey, 2);
        Server().TellAll(LeaveTableResponse{{}, "CLIENT_REQUEST", ServerGameType::Default});
        Play(100ms);
        OfferCampaigns(MainAfterGame);
        WaitFor([this] { return Sees<AdPageView>(); });
    }
    // Claims without the video and answers the message that follows, since the offer to multiply
    // the bonus comes after it.
    void TakeTheBonus() {
        WaitFor([this] { return Sees<DailyBonusView>(); });
        Play(500ms);
        Tap("ui_bonus_claim");
        WaitFor([this] { return Sees<MessageView>(); });
        Play(800ms);
        TapMainAnswer();
    }
};

class OfferWithAnEnd : StoppedClock, public Journey {
protected:
    OfferWithAnEnd() : Journey({.Seed = 5, .Words = {{{"event", "bonus"}, "coming"}, {{"campaign", "auto"}, ""}}}) {
        WaitFor([this] { return application.client.products.ProductsLoaded(); });
    }

    // Reads the rest from the menu card's text, not from the campaign: \"00:15:30\" gives 930. A
    // text that is no such time gives an invalid QTime, for which secsTo returns 0.
    int SecondsLeft() {
        const auto card = Find<MainView>(Root())->property("offer").value<OfferCard>();
        return QTime(0, 0).secsTo(QTime::fromString(card.Rest, "hh:mm:ss"));
    }
};

} // namespace

TEST_P(EachOffer, SaysWhatItBringsAndSellsThat) {
    const ToldOffer& told = GetParam();
    // Empties what the start has reported. It must stand before Come, because the \"see\" line
    // expected below is written while the offer opens.
    TakeReports({"offer", "purchase"});
    Come(told.Word);
    Campaigns::Instance().Refresh(); // they were quiet until now
    const QQuickItem* shop = ButtonWith(*Root(), Symbol("shop"));
    ASSERT_TRUE(shop);
    EXPECT_EQ(Read(*shop).contains(Localization::Localized("auto_campaign_discount_text")),
              told.Word == QString("valentine"))
        << "a sale is seen on the way to the store";
    EXPECT_EQ(Steady(Read(*Find<OfferView>(Root()), Buttons::Read)), told.Shown);
    // Held by reference, so the check after the purchase sees the current value and not the one
    // from before.
    const auto& reminder = ReminderFacts::Instance().offer; // the device may remind of this one's end
    EXPECT_EQ(reminder.has_value(), told.Word == QString("auto"));
    // A copy, as Me() returns a reference to the account which the purchase changes.
    const Account before = Me();
    // Taken before the purchase; the expected report lines below carry this text for the click and
    // the purchase alike.
    const QString player = Analytics::GetUserInfo();
    std::map<CurrencyType, int64_t> flown;
    // Context of the connection. It is declared after flown and so destroyed first, which ends the
    // connection before the map it writes to is gone.
    const QObject listener;
    // Amounts arrive as shown text and are summed by currency, so several flights add up:
    // \"1.500.000\" loses its dots and counts as 1500000. The connection must be made before Buy.
    QObject::connect(Find<HudView>(Root()), &HudView::flying, &listener, [&flown](int type, QString amount) {
        flown[static_cast<CurrencyType>(type)] += amount.remove('.').toLongLong();
    });
    Buy(told.Price);
    Play(3s);
    // The gift is chips on top of those bought: \"sunday\" ends with 12.500.000, which is
    // 10.000.000 bought and 2.500.000 from the gift. The popup does not go away until it is
    // collected.
    if (QStringList{"sunday", "chosen"}.contains(told.Word))
        Tap("collect"); // the gift that comes with it
    WaitFor([this] { return !Sees<OfferView>(); });
    Play(4s);
    EXPECT_EQ(ShownChips(), Me().Chips);
    EXPECT_FALSE(reminder);
    ASSERT_FALSE(application.standin.accounts.Orders.empty());
    EXPECT_EQ(application.standin.accounts.Orders.back().ProductId, told.Product);
    EXPECT_EQ(QString("%1 %2").arg(Me().Chips - before.Chips).arg(Me().Tickets - before.Tickets), told.Bought);
    // The same text as for the account, so what flies must match what was credited. operator[]
    // makes a missing currency 0, as for tickets in most rows.
    EXPECT_EQ(QString("%1 %2").arg(flown[CurrencyType::Chip]).arg(flown[CurrencyType::Ticket]), told.Bought);
    // The expected lines are in the order of the deeds: seen where reported, then clicked, then
    // purchased.
    QStringList deeds;
    if (told.IsSeenReported)
        deeds += QString("campaign_type:%1|see|||%2|0|").arg(told.Campaign, player);
    for (const char* deed : {"click", "purchase"})
        deeds += QString("campaign_type:%1|%2||package_name:%3|%4|0|").arg(told.Campaign, deed, told.Product, player);
    EXPECT_EQ(TakeReports({"offer"}), deeds);
    EXPECT_EQ(TakeReports({"purchase"}), QStringList(told.Report));
    TakeLog();
}

// Word also names each test, so it must be unique and made of letters and digits. The \"bonus\"
// row reports 54200:20 where the others have 50000:20, because its daily bonus is taken first:
// 2.000 for today, 1.600 for level 8 and 600 for friends make 4.200.
INSTANTIATE_TEST_SUITE_P(
    , EachOffer,
    testing::Values(
        ToldOffer{"auto", "offer-chips discount-burst-ruby %40 Sana özel indirim chip 1.500.000 ₺292,6 [₺175,56] 00:16",
                  "₺175,56", "offer_auto_1", "1500000 0", "auto_campaign", true,
                  "lobby|offer_name:auto_campaign|offer|package_name:offer_auto_1|50000:20|1500000|TRY:175.56"},
        ToldOffer{"chip",
                  "offer-chips Masaya taze çip chips-1-handful 100.000 ₺72,6 [₺43,56] chips-2-two-stacks 400.000"
                  " ₺145,93 [₺87,56] chips-8-treasure-room 1.000.000 ₺292,6 [₺175,56] 00:02",
                  "₺87,56", "offer_chip_2", "400000 0", "chip_offer", true,
                  "room|offer_name:chip_offer|chip_offer_pop_up|package_name:offer_chip_2|50000:20|400000|TRY:87.56"},
        ToldOffer{"valentine",
                  "heart Sevgililer Günü indirimi chips-8-treasure-room 14.000.000 28.000.000 [₺4399,56]"
                  " chips-2-two-stacks 1.800.000 3.600.000 [₺879,56] chips-1-handful 120.000 240.000 [₺87,56]",
                  "₺879,56", "chips_5", "3600000 0", "default", false,
                  "room|offer_name:default|offer|package_name:chips_5|50000:20|3600000|TRY:879.56"},
        ToldOffer{"sunday",
                  "offer-sunday discount-burst-ruby %40 Pazar keyfi 10.000.000 çip al, üstüne 10.000.000 çipe kadar"
                  " sürpriz hediye bizden. chip 10.000.000 ₺732,6 [₺439,56] 00:02",
                  "₺439,56", "offer_sunday_1", "12500000 0", "sunday_offer", true,
                  "lobby|offer_name:sunday_offer|offer|package_name:offer_sunday_1|50000:20|10000000|TRY:439.56"},
        ToldOffer{"chosen",
                  "offer-you-are-chosen discount-burst-ruby %40 Misafir1001 Bugün seni seçtik 20.000.000 çip al, üstüne"
                  " 100.000.000 çipe kadar sürpriz hediye bizden. chip 20.000.000 ₺1465,93 [₺879,56] 00:02",
                  "₺879,56", "offer_chosen_1", "22500000 0", "seni_sectik", true,
                  "lobby|offer_name:seni_sectik|offer|package_name:offer_chosen_1|50000:20|20000000|TRY:879.56"},
        ToldOffer{"ticket",
                  "tickets-5-three-bundles discount-burst-ruby %40 Turnuvaya devam mı? ticket 50 ₺145,93 [₺87,56]",
                  "₺87,56", "offer_ticket_1", "0 50", "money", false,
                  "room|offer_name:money|chip_offer_pop_up|package_name:offer_ticket_1|50000:20|50|TRY:87.56"},
        ToldOffer{
            "bonus",
            "daily-chest-open multiplier-orange-3 5 gün Günlük bonusunu katla Günlük bonusun 5 gün boyunca 3 katına"
            " çıksın. Bonusunu 8 saatte bir alırsın. Kampanya süresi: 5 gün. chip 20.000 ₺219,27 [₺131,56]",
            "₺131,56", "offer_bonus_1", "20000 0", "daily_bonus_extra_chip", true,
            "lobby|offer_name:daily_bonus_extra_chip|offer|package_name:offer_bonus_1|54200:20|20000|TRY:131.56"},
        ToldOffer{"giftgame", "offer-chips discount-burst-ruby %40 Oyundan sonra sürpriz chip 600.000 ₺145,93 [₺87,56]",
                  "₺87,56", "offer_giftgame_1", "600000 0", "watch_and_win_offer", false,
                  "room|offer_name:watch_and_win_offer|chip_offer_pop_up|package_name:offer_giftgame_1|50000:20|600000|"
                  "TRY:87.56"},
        ToldOffer{
            "adfree",
            "ad-free-shield discount-burst-ruby %40 Reklamsız keyif Oyun aralarındaki reklamlar kalksın; üstüne"
            " 200.000 çip ve 10 bilet bizden. chip 200.000 ticket 10 ₺365,93 [₺219,56]",
            "₺219,56", "offer_adfree_1", "200000 10", "interstitial_ad_remover", true,
            "lobby|offer_name:interstitial_ad_remover|offer|package_name:offer_adfree_1|50000:20|200000|TRY:219.56"}),
    [](const auto& offer) { return std::string(offer.param.Word); });

// Lets 300 seconds of the offer pass, logs in again as a guest and expects the time to go on from
// there. An offer started anew would show about the first value again, far outside the tolerance.
TEST_F(OfferWithAnEnd, DoesNotLastLongerForWhomLogsInAgain) {
    OfferCampaigns(MainFirstEnter);
    WaitFor([this] { return Sees<OfferView>(); });
    Play(500ms);
    TapButton(Symbol("close"));
    Play(500ms);
    const int before = SecondsLeft();
    // Leaves enough time for the 300 seconds below and the login without the offer ending.
    EXPECT_GT(before, 900);
    for (int second = 0; second < 300; ++second) { // on both clocks: the service's and the game's
        TimeUtil::Override(TimeUtil::CurrentDateTime().addSecs(1));
        Frame(1s);
    }
    // One refusal would be used up by the retry; two make the login fail, so the player lands on
    // the login screen.
    for (int login = 0; login < 2; ++login) // a refused one is tried once more
        application.standin.games.refusals.Add("1000:1:once");
    LogInAgain();
    WaitFor([this] { return Sees<LoginView>() && !application.tileTransition.IsActive(); });
    Play(1s);
    // The refused login may have left a message over the button, which has to go before the tap.
    if (Sees<MessageView>())
        DismissMessage();
    Tap("guest_login");
    WaitFor([this] { return Sees<MainView>() && !application.tileTransition.IsActive(); });
    // The 20 seconds of tolerance take up the waiting and playing around the login.
    EXPECT_NEAR(SecondsLeft(), before - 300, 20);
    TakeLog();
}

// Brackets the end from both sides: the popup is still open after 950 seconds and gone by 980. The
// menu's card must vanish with it, not just the popup.
TEST_F(OfferWithAnEnd, ClosesWhenItsTimeIsOver) {
    OfferCampaigns(MainFirstEnter);
    WaitFor([this] { return Sees<OfferView>(); });
    for (int second = 0; second < 950; ++second)
        Frame(1s);
    EXPECT_TRUE(Sees<OfferView>());
    for (int second = 0; second < 30; ++second)
        Frame(1s);
    EXPECT_FALSE(Sees<OfferView>());
    EXPECT_FALSE(ButtonWith(*Root(), Localization::Localized("special_discount")));
}
