#include "screens/hud/HudController.h"
#include "app/Journey.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/PlayedGames.h"
#include "game/messages/MailboxMessages.h"
#include "game/messages/TournamentMessages.h"
#include "game/player/VipService.h"
#include "screens/doors/FriendsVisit.h"
#include "screens/doors/Leisure.h"
#include "screens/doors/VipCenterVisit.h"
#include "screens/doors/VipLevelUpVisit.h"
#include "screens/hud/HudView.h"
#include "screens/mail/MailboxView.h"
#include "screens/profile/ProfileView.h"
#include "screens/settings/SettingsView.h"
#include "screens/store/StoreView.h"
#include "window/AnyScreen.h"

#include <QRegularExpression>

namespace {

class HudTest : public Journey {
protected:
    HudTest() : Journey({}) { start = application.client.user.Chips; }

    HudController& Hud() { return *HudController::Instance(); }
    QString Chips() { return Find<HudView>(Root())->State().chips; }
    QString Full(int64_t gained) { return Formats::ChipFormat(start + gained, {.ShortensFromBillions = true}); }
    Account& MyAccount() { return *application.standin.accounts.Find(application.client.user.UserId.toLongLong()); }
    void Give(int64_t chips, const char* category) {
        application.standin.games.Give(MyAccount(), chips, CurrencyUpdateChangeReason::DailyBonus, category);
        Play(100ms);
    }

    int64_t start = 0;
};

} // namespace

TEST_F(HudTest, TheBarTellsWhatThePlayerHas) {
    Account& account = MyAccount();
    account.Level = 24;
    account.Experience = account.RequiredExperience() * 62 / 100;
    application.standin.games.TellAll(account.ToUpdate());
    Own(128'450, 14);
    const auto bar = [this] { // with so many letters unread
        Play(4s);
        application.standin.games.TellAll(MailboxUnreadMessageCountUpdatedResponse{{}, 3, 2, 1});
        Play(100ms);
        static const QRegularExpression wheel("^\\[wheel[^]]*\\] ");
        return Read(*Find<HudView>(Root()), Buttons::Read).remove(wheel);
    };
    EXPECT_EQ(bar(),
              "woman-big-curls gold Misafir1001 62% 24 0% 0/999 vip-1 VIP chip 128.450 ticket 14 [Ücretsiz] [3]");
    application.client.vip.AddVipPoint(70);
    EXPECT_EQ(bar(),
              "woman-big-curls gold Misafir1001 62% 24 7% 70/999 vip-1 VIP chip 128.450 ticket 14 [Ücretsiz] [3]");
    account.Level = User::MaxLevel;
    application.standin.games.TellAll(account.ToUpdate());
    EXPECT_EQ(bar(), "woman-big-curls gold Misafir1001 999 7% 70/999 vip-1 VIP chip 128.450 ticket 14 [Ücretsiz] [3]");
    EnterLobby();
    EXPECT_EQ(bar(), "chip 128.450 ticket 14 [Ücretsiz] [3]");
}

TEST_F(HudTest, EachButtonOfTheBarLeadsWhereItSays) {
    const auto press = [this](const QQuickItem* button) {
        if (!button)
            return QString("there is no such button");
        finger.Tap(*button);
        Play(1s);
        const QString place = Sees<StoreView>()      ? NameOf(StoreSection(Find<StoreView>(Root())->Section()))
                              : Sees<MailboxView>()  ? "Mailbox"
                              : Sees<SettingsView>() ? "Settings"
                                                     : "";
        application.navigation.OnBack();
        Play(1s);
        return place;
    };
    QStringList places;
    for (const QQuickItem* item : FindAll<QQuickItem>(Find<HudView>(Root()))) {
        if (item->property("canBuy").toBool())
            places += press(ButtonWith(*const_cast<QQuickItem*>(item), Symbol("add")));
    }
    for (const char* symbol : {"shop", "mail", "settings"})
        places += press(ButtonWith(*Find<HudView>(Root()), Symbol(symbol)));
    EXPECT_EQ(places, QStringList({"Chips", "Tickets", "SocialPackage", "Mailbox", "Settings"}))
        << "a free trial waits in the store";
}

TEST_F(HudTest, AChangeWaitsForItsAnimation) {
    Give(100, "Instant");
    EXPECT_EQ(Chips(), Full(100));
    Give(1'300, "Claimable");
    EXPECT_EQ(Chips(), Full(100)) << "the balance waits for the feature's animation";
    EXPECT_EQ(application.client.user.Chips, start + 100);

    const auto first = Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 1'300);
    const auto second = Hud().PlayAnimation({{CurrencyType::Ticket, 5, 5}, {CurrencyType::Ticket, 14, 10}});
    EXPECT_TRUE(Hud().PlayAnimation({{CurrencyType::Chip, 7, 7}}).HasEnded()) << "a change of nothing ends at once";
    Play(450ms);
    EXPECT_TRUE(Read(*Find<HudView>(Root())).endsWith("coin-turn +1.300"));
    EXPECT_NE(Chips(), Full(100));
    EXPECT_NE(Chips(), Full(1'400)) << "the number is still counting";
    Play(600ms);
    EXPECT_FALSE(first.HasEnded()) << "the first animation ends together with the second";
    Play(1s);
    EXPECT_TRUE(first.HasEnded() && second.HasEnded());
    EXPECT_EQ(application.client.user.Chips, start + 1'400);
    EXPECT_EQ(Chips(), Full(1'400));
}

TEST_F(HudTest, WhatNobodyShowsAppearsByItself) {
    Give(500, "Claimable");
    Play(1'500ms);
    EXPECT_EQ(Chips(), Full(0));
    Play(1s);
    EXPECT_EQ(Chips(), Full(500));

    {
        const Undo held = HudController::HoldBalances();
        Give(1'300, "Claimable");
        Play(5s);
        EXPECT_EQ(Chips(), Full(500)) << "the holder of the handle will still show it";
    }
    Play(2'500ms);
    EXPECT_EQ(Chips(), Full(1'800)) << "the handle has ended, and nobody has shown it";
}

TEST_F(HudTest, AFlightShowsNothingThatIsHeldBack) {
    const Undo held = HudController::HoldBalances();
    Give(1'300, "Purchase");
    const auto tickets = application.client.user.Tickets;
    application.standin.games.GiveTickets(MyAccount(), 5, CurrencyUpdateChangeReason::DailyBonus, "Claimable");
    Hud().PlayCurrencyChangeAnimation(CurrencyType::Ticket, 5);
    application.client.vip.AddVipPoint(10);
    Play(5s);
    EXPECT_EQ(application.client.user.Tickets, tickets + 5);
    EXPECT_EQ(Chips(), Full(0)) << "the chips are still to be collected";
    Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 1'300);
    Play(2s);
    EXPECT_EQ(application.client.user.Chips, start + 1'300);
}

TEST_F(HudTest, AFlightEndsAtWhatThePlayerHas) {
    const auto late = Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 1'300);
    Play(1'500ms);
    EXPECT_EQ(Chips(), Full(0)) << "the game server has not told it yet";
    Give(1'300, "Claimable");
    Play(500ms);
    EXPECT_NE(Chips(), Full(0));
    Give(200, "Claimable");
    const auto next = Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 200);
    Play(500ms);
    EXPECT_TRUE(Chips() == Full(1'300) || Chips() > Full(1'300)) << "the second animation begins where the first ends";
    Play(1s);
    EXPECT_TRUE(late.HasEnded() && next.HasEnded());
    EXPECT_EQ(Chips(), Full(1'500));

    const auto untold = Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 700);
    Play(4s);
    EXPECT_TRUE(untold.HasEnded());
    EXPECT_EQ(Chips(), Full(1'500)) << "the balance never exceeds what the player has";
}

TEST_F(HudTest, TheGiftsOfAllFriendsFlyAsOneSum) {
    for (int game = 0; game < 3; ++game)
        PlayedGames::AddOne(application.client.prefs);
    Visits::Open(ChipGiftsVisit());
    Play(1s);
    Tap("ui_friends_collect_and_send");
    Play(2s);
    QStringList flown;
    const QObject listener;
    QObject::connect(Find<HudView>(Root()), &HudView::flying, &listener,
                     [&flown](int, const QString& amount) { flown += amount; });
    TapButton(Symbol("close"));
    Play(3s);
    EXPECT_EQ(flown, QStringList("+500"));
    EXPECT_EQ(ShownChips(), start + 500);
}

TEST_F(HudTest, WhatComesDuringAFlightIsThereWithItsEnd) {
    const auto flight = Hud().PlayAnimation({{CurrencyType::Ticket, 5, 14}});
    Give(500, "Claimable");
    EXPECT_EQ(Chips(), Full(0));
    Play(1'400ms);
    EXPECT_TRUE(flight.HasEnded());
    EXPECT_EQ(Chips(), Full(500));
}

TEST_F(HudTest, TheExperienceOfATableIsCountedInTheMenu) {
    const auto comeBack = [this](int32_t level, int64_t experience, int64_t required, int64_t reward) {
        Hud().Close();
        Play(500ms);
        UserInfoUpdateResponse update = MyAccount().ToUpdate();
        update.Level = level;
        update.Exp = 100 * experience / required;
        update.LevelExperience = experience;
        update.RequiredExperienceForNextLevel = required;
        update.levelReward = reward;
        application.standin.games.TellAll(update);
        Play(100ms);
        application.navigation.Open(HudController::Instance());
        QStringList seen;
        for (const auto time : {300ms, 1'700ms}) {
            Play(time);
            seen += Read(*Find<HudView>(Root()));
        }
        Play(2s);
        return seen;
    };
    const QString name = "woman-big-curls gold Misafir1001 ";
    const QString rest = " 0% 0/999 vip-1 VIP chip 50.000 ticket 20";
    comeBack(24, 700, 1'000, 0);
    EXPECT_EQ(comeBack(24, 850, 1'000, 0),
              QStringList({name + "70% 700/1000 24 +150" + rest, name + "85% 850/1000 24" + rest}));
    EXPECT_EQ(comeBack(25, 70, 1'200, 500),
              QStringList({name + "0% 850/1000 25 +220" + rest + " experience-star", name + "5% 70/1200 25" + rest}));
}

TEST_F(HudTest, ALossIsThereWhenItsCoinsLeave) {
    Give(-300, "Claimable");
    const auto loss = Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, -300);
    EXPECT_EQ(Chips(), Full(-300));
    Play(800ms);
    EXPECT_FALSE(loss.HasEnded());
    Play(200ms);
    EXPECT_TRUE(loss.HasEnded());
}

TEST_F(HudTest, PushesThatChangeNoBalance) {
    Give(500, "Claimable");
    TournamentUserInfoUpdateResponse other;
    other.UserId = "12";
    application.standin.games.TellAll(other);
    Play(100ms);
    EXPECT_EQ(Chips(), Full(0)) << "the message is about another player";

    UserInfoUpdateResponse level = MyAccount().ToUpdate();
    level.Level = 77;
    application.standin.games.TellAll(level);
    Play(100ms);
    EXPECT_EQ(Find<HudView>(Root())->State().level, 77);
    EXPECT_EQ(Chips(), Full(0));
}

TEST_F(HudTest, NobodyWaitsForABarThatHasGone) {
    Give(2'000, "Purchase");
    const auto animation = Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 2'000);
    Play(100ms);
    Hud().Close();
    Play(500ms);
    EXPECT_TRUE(animation.HasEnded());
    EXPECT_EQ(application.client.user.Chips, start + 2'000);
    EXPECT_TRUE(Hud().PlayCurrencyChangeAnimation(CurrencyType::Chip, 10).HasEnded());
}

TEST_F(HudTest, PointsOfAPurchaseAtATableAreSeenAfterIt) {
    bool isCongratulated = false;
    Visits::Answer<VipLevelUpVisit>([&](const VipLevelUpVisit&) {
        isCongratulated = true;
        return Make<AnyScreen>();
    });
    const auto grade = [this] { return Find<HudView>(Root())->property("vipGrade").toInt(); };
    Hud().Close();
    Play(500ms);
    const int64_t before = *application.client.vip.Points();
    application.client.vip.AddVipPoint(100'000'000);
    EXPECT_GT(*application.client.vip.Points(), before);
    application.client.vip.SetDirty(); // the service counts them later
    application.navigation.Open(HudController::Instance());
    Play(100ms);
    EXPECT_FALSE(isCongratulated);
    EXPECT_EQ(grade(), 1) << "the grade changes when the points have arrived";
    Hud().Close();
    Play(500ms);
    EXPECT_FALSE(isCongratulated);
    application.navigation.Open(HudController::Instance());
    Play(2s);
    EXPECT_EQ(grade(), 7);
    EXPECT_TRUE(isCongratulated);

    Hud().Close();
    Play(500ms);
    application.client.vip.AddVipPoint(-100'000'000);
    application.client.user.UserId = "12";
    isCongratulated = false;
    application.navigation.Open(HudController::Instance());
    Play(2s);
    EXPECT_FALSE(isCongratulated) << "those were the points of another player";
}

TEST_F(HudTest, ANewGradeIsCelebratedWhenThePlayerHasReadTheMessage) {
    bool isCongratulated = false;
    Visits::Answer<VipLevelUpVisit>([&](const VipLevelUpVisit&) {
        isCongratulated = true;
        return Make<AnyScreen>();
    });
    const Lifetime reader;
    struct {
        const Lifetime& lifetime;
    } const owner{reader};
    Leisure::Ask(owner, Question::Success("read me"));
    WaitFor([this] { return Sees<MessageView>(); });
    application.client.vip.AddVipPoint(100'000'000);
    Play(4s);
    EXPECT_FALSE(isCongratulated);
    TapMainAnswer();
    WaitFor([&] { return isCongratulated; });
}

TEST_F(HudTest, TheWholePortraitOpensTheProfile) {
    for (const auto& [place, section] :
         {std::pair(QPointF(100, 34), "statistics"), {{100, 114}, "statistics"}, {{320, 96}, "level"}}) {
        Tap(place);
        WaitFor([this] { return Sees<ProfileView>(); });
        Play(500ms);
        EXPECT_EQ(Find<ProfileView>(Root())->Section(), section);
        application.navigation.OnBack();
        Play(500ms);
    }
    TakeLog();
}

TEST_F(HudTest, TheProfileMarksWhatIsPlayedHere) {
    for (const auto& [directory, own] : {std::pair(HudDirectory::Main, "ui_menu_classic"),
                                         {HudDirectory::RiskyLobby, "ui_menu_risky"},
                                         {HudDirectory::Vorid51Lobby, "51_card_title"},
                                         {HudDirectory::TournamentLobby, ""}}) {
        const bool isTournament = directory == HudDirectory::TournamentLobby;
        if (isTournament)
            application.standin.games.refusals.Add("1100:1"); // there it has a request of its own
        Hud().Directory = directory;
        Tap({100, 34});
        WaitFor([this] { return Sees<ProfileView>() && Find<ProfileView>(Root())->State().isThere; });
        ASSERT_TRUE(Sees<ProfileView>());
        auto& profile = *Find<ProfileView>(Root());
        for (const ModeStatisticsRow& mode : static_cast<RecordList<ModeStatisticsRow>*>(profile.Modes())->Rows())
            EXPECT_EQ(mode.IsOwn, !isTournament && mode.Title == Localization::Localized(own));
        EXPECT_EQ(profile.property("cameFromTournament").toBool(), isTournament);
        Play(500ms);
        application.navigation.OnBack();
        Play(500ms);
    }
}

TEST_F(HudTest, WhatFliesToTheStoreLandsOnItsButton) {
    for (const HudDirectory place : {HudDirectory::Main, HudDirectory::RiskyLobby}) {
        Hud().Directory = place;
        Give(100, "Instant"); // the bar shows what belongs there
        Look();
        Tap(Hud().ShopPlace());
        WaitFor([this] { return Sees<StoreView>(); });
        Play(500ms);
        application.navigation.OnBack();
        WaitFor([this] { return !Sees<StoreView>(); });
    }
}

TEST_F(HudTest, LongAmountsLeaveTheWaysToTheVipCenterAndToTheWheel) {
    QStringList seen;
    Visits::Answer<VipCenterVisit>([&](const VipCenterVisit&) {
        seen += "VIP";
        return Make<AnyScreen>();
    });
    HudView& view = *Find<HudView>(Root());
    QObject::connect(&view, &HudView::wheelPressed, &view, [&] { seen += "wheel"; });
    Give(900'000'000, "Instant");
    view.SetWheelSign("earth", "62:35:08", true);
    Play(300ms);
    Tap(view.VipBadge());
    Play(1s);
    Tap(view.ChipsPlace() - QPointF(160, 0));
    EXPECT_EQ(seen, QStringList({"VIP", "wheel"}));
}
