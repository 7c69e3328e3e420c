#include "standin/desks/CampaignsDesk.h"

#include "game/foundation/web/StoreRecords.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/game/GameServer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(CampaignsDesk, ABoughtBonusKeepsTheWordOfItsOffer) {
    const FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {}};
    Account& player = accounts.OfDevice("phone");
    player.VipPoints = 5'000;
    QDateTime now = QDateTime::fromSecsSinceEpoch(1'800'000'000, Qt::UTC);
    const auto pass = [&](int64_t time) { TimeUtil::Override(now = now.addSecs(time)); };
    const Undo present([] { TimeUtil::Override({}); });
    const auto claim = [&] { // how many times what its parts make, and the hours until the next one
        const int64_t chips = player.Chips;
        const auto& answer = *server.Get<CampaignsDesk>().AnswerTo("daily_bonus.php");
        const JsonObject bonus = answer(player, {.fields = {{"claim_daily_bonus", "1"}}});
        const int64_t total = bonus.GetLong("total_daily_bonus");
        EXPECT_EQ(player.Chips - chips, bonus.GetLong("status") == 3 ? total * 12 / 10 : 0) << "with the VIP extra";
        const int64_t parts = bonus.GetLong("day_by_day_bonus") + bonus.GetLong("level_daily_bonus")
                              + bonus.GetLong("friends_daily_bonus");
        return QString("%1 x%2, %3 h")
            .arg(bonus.GetLong("status"))
            .arg(total / parts)
            .arg(bonus.GetLong("count_down") / oneHour);
    };
    pass(0);
    EXPECT_EQ(claim(), "3 x1, 24 h");
    CampaignsDesk::OnBought(player, {.id = "offer_bonus_1"});
    pass(7 * oneHour);
    EXPECT_EQ(claim(), "0 x3, 1 h");
    pass(oneHour);
    EXPECT_EQ(claim(), "3 x3, 8 h");
    pass(5 * oneDay - 9 * oneHour);
    EXPECT_EQ(claim(), "3 x3, 8 h") << "an hour before the end";
    pass(8 * oneHour);
    EXPECT_EQ(claim(), "3 x1, 24 h") << "as it was said";
    pass(5 * oneDay);
    EXPECT_EQ(claim(), "3 x1, 24 h");
    pass(-4 * oneDay);
    EXPECT_EQ(claim(), "3 x1, 24 h") << "the clock was ahead";
}

TEST(CampaignsDesk, AnOfferEndsWhenItWasSaid) {
    FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {.Words = {{{"campaign", "sunday"}, ""}}}};
    Account& player = accounts.OfDevice("phone");
    const auto rest = [&] {
        for (const auto& desk : server.Desks()) {
            if (const auto* products = desk->AnswerTo("npe/mobile_products.php"))
                return (*products)(player, {})
                    .GetObject("SUNDAY_OFFER")
                    .GetObject("campaign_details")
                    .GetLong("countdown");
        }
        return int64_t(-1);
    };
    clock.Advance(1min);
    EXPECT_EQ(rest(), 180) << "from when it was first seen";
    clock.Advance(1min);
    EXPECT_EQ(rest(), 120);
    clock.Advance(2min);
    EXPECT_EQ(rest(), 0) << "it is not offered any more";
}
