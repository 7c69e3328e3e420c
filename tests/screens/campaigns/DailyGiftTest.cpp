/*
 * Claims the daily bonus in a running game and follows its amount through the popup's text, the
 * account, the web request, the closing message and the chips shown. The suite runs twice, with
 * GetParam choosing the button for the video claim or the plain one. Both runs share the popup
 * text and part at the tap, so later expectations pick their number by hasVideo. The bonus must be
 * taken before the menu's card and the reminder can tell the time to the next one.
 */
#include "app/Journey.h"
#include "game/player/CurrentUser.h"
#include "screens/campaigns/DailyBonusPopup.h"
#include "screens/doors/ReminderFacts.h"
#include "screens/doors/VideoDoor.h"
#include "support/ServiceWords.h"

namespace {

class DailyGift : public Journey, public testing::WithParamInterface<bool> {
protected:
    DailyGift()
        : Journey({.Seed = 5,
                   .Words = {{{"event", "bonus"}, ""},
                             {{"ads", "videos"}, ""},
                             {{"player", "level"}, "13"},
                             {{"player", "vip"}, "5600"}}}) {}

    Account& Me() { return *application.standin.accounts.Find(application.client.user.UserId.toLongLong()); }
};

} // namespace

TEST_P(DailyGift, BringsWhatItsButtonSays) {
    const bool hasVideo = GetParam();
    WaitFor([] { return VideoDoor::Instance().isReady(); });
    OfferCampaigns(CampaignShowLocation::MainFirstEnter);
    WaitFor([this] { return Sees<DailyBonusView>(); });
    Play(1s);
    // The sum is 2.000 + 2.600 + 600 = 5.200; the tier's 20% makes it 6.240, and the video's 50%
    // on top of that gives 9.360.
    EXPECT_EQ(Read(*Find<DailyBonusView>(Root()), Buttons::Read),
              "Günlük bonusun daily-chest-open daily-day-today chip-pile 2.000 Bugün geldiğin için"
              " daily-day-next chip-heap 2.500 Yarın gelirsen experience-star Seviyen için 2.600"
              " heart Arkadaşların için 600 Toplam chip 5.200 vip-3 3. kademe: Platin +%20"
              " [Videolu bonus +%50 9.360 çip] [Bonusu al 6.240 çip]");
    ServiceWords web(application.standin.web);
    const int64_t before = Me().Chips;
    if (hasVideo)
        TapButton(Localization::Localized("ui_bonus_claim_video") + " +%50");
    else
        Tap("ui_bonus_claim");
    WaitFor([this] { return Sees<MessageView>(); });
    EXPECT_EQ(Me().Chips - before, hasVideo ? 9'360 : 6'240);
    EXPECT_EQ(
        web.Take({"daily_bonus.php"}),
        QStringList(QString("POST daily_bonus.php claim_daily_bonus=%1 uid=%2").arg(hasVideo ? 3 : 1).arg(Me().Id)));
    EXPECT_EQ(Find<MessageView>(Root())->Message().section(". ", 0, 0),
              hasVideo ? "9.360 çip hesabında" : "6.240 çip hesabında");
    Play(1s);
    TapMainAnswer();
    Play(1s); // later the wheel comes
    const QQuickItem* card = ButtonWith(*Root(), Localization::Localized("bonus_chip"));
    ASSERT_TRUE(card);
    // The part after the colon is cut off, since it depends on the seconds played since the claim.
    EXPECT_EQ(Read(*card).section(':', 0, 0), "daily-chest-closed Günlük bonus 23") << "hours until the next one";
    ASSERT_TRUE(ReminderFacts::Instance().dailyBonus);
    EXPECT_EQ(ReminderFacts::Instance().dailyBonus->Seconds() / 3'600, 23) << "then the device may remind of it";
    // The shown number needs time to catch up with the account before the two are compared.
    Play(5s);
    EXPECT_EQ(ShownChips(), Me().Chips);
}
INSTANTIATE_TEST_SUITE_P(, DailyGift, testing::Bool());
