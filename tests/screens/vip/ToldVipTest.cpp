#include "app/Journey.h"
#include "game/player/VipService.h"
#include "screens/vip/VipCenterView.h"
#include "screens/vip/VipFaqController.h"
#include "screens/vip/VipLevelUpController.h"
#include "support/ServiceWords.h"

namespace {

// Each grade's card with all that it brings, held as a whole against what the service has said of it.
struct ToldVip : Journey {
    ToldVip() : Journey({.Seed = 3}) {
        application.texts.Switch("en");
        words.said["vip"] = R"({"user": {"point": 5600, "level": "platinum"}, "data": [
            {"level_name": "bronze", "min_point": 0, "max_point": 999, "purchase_chip_gift_percentage": 11,
                "purchase_ticket_gift_percentage": 12, "daily_bonus_gift_percentage": 13,
                "friend_chip_collect_gift_percentage": 14, "level_bonus_gift_percentage": 15},
            {"level_name": "gold", "min_point": 1000, "max_point": 4999, "purchase_chip_gift_percentage": 21,
                "purchase_ticket_gift_percentage": 22, "daily_bonus_gift_percentage": 23,
                "friend_chip_collect_gift_percentage": 24, "level_bonus_gift_percentage": 25},
            {"level_name": "platinum", "min_point": 5000, "max_point": 7999, "purchase_chip_gift_percentage": 31,
                "purchase_ticket_gift_percentage": 32, "daily_bonus_gift_percentage": 33,
                "friend_chip_collect_gift_percentage": 34, "level_bonus_gift_percentage": 35},
            {"level_name": "emerald", "min_point": 8000, "max_point": 0, "purchase_chip_gift_percentage": 41,
                "purchase_ticket_gift_percentage": 42, "daily_bonus_gift_percentage": 43,
                "friend_chip_collect_gift_percentage": 44, "level_bonus_gift_percentage": 45,
                "vip_customer_support": true}]})";
        application.client.vip.SetDirty(); // as after a purchase
    }
    template <class View> QString ReadPanel() { return Sees<View>() ? Read(*Find<View>(Root()), Buttons::Read) : ""; }

    QStringList Reports() { return TakeReports({"vip"}, {"kingdom", "phylum", "class", "family"}); }
    static QString Advantages(int grade, const char* support) { // the third grade brings 31 % to 35 %
        return QString("Extra chips when you buy +%11% Extra tickets when you buy +%12% Extra daily bonus +%13% "
                       "Extra on friends' gifts +%14% Extra level-up reward +%15% Your own support line ")
                   .replace("%1", QString::number(grade))
               + support;
    }

    ServiceWords words{application.standin.web};
};

} // namespace

TEST_F(ToldVip, EachGradeTellsWhatItBrings) {
    Reports();
    Tap({650, 60});
    WaitFor([this] { return Sees<VipCenterView>(); });
    Play(2s);
    const QString text = ReadPanel<VipCenterView>();
    EXPECT_TRUE(text.endsWith("[vip-crown-bronze Tier 1 Bronze Reached] [vip-crown-gold Tier 2 Gold Reached] "
                              "[vip-crown-platinum Tier 3 Platinum You're here] "
                              "[vip-crown-emerald Tier 4 Emerald 8,000 points] "
                              "vip-mark-passed vip-mark-passed vip-mark-passed vip-mark-ahead "
                              "What tier 3 brings you Your tier "
                              + Advantages(3, "No")))
        << text.toStdString();
    TapButton("Tier 2 Gold");
    Play(1s);
    EXPECT_TRUE(ReadPanel<VipCenterView>().endsWith(" What tier 2 brings you " + Advantages(2, "No")));
    TapButton("Tier 4 Emerald");
    Play(1s);
    EXPECT_TRUE(ReadPanel<VipCenterView>().endsWith(" What tier 4 brings you " + Advantages(4, "Yes")));
    TapButton(Symbol("help"));
    WaitFor([this] { return Sees<VipFaqView>(); });
    Look();
    EXPECT_EQ(ReadRows(*Find<VipFaqView>(Root()), "advantages"),
              QStringList({"vip-1 Tier 1 Bronze From 0 points " + Advantages(1, "No"),
                           "vip-2 Tier 2 Gold From 1,000 points " + Advantages(2, "No"),
                           "vip-3 Tier 3 Platinum Your tier " + Advantages(3, "No"),
                           "vip-4 Tier 4 Emerald From 8,000 points " + Advantages(4, "Yes")}));
    EXPECT_EQ(Reports().filter("seen"), QStringList({"lobby_seen|platinum|main|user_trigger", "sss_seen|platinum||"}));
}

TEST_F(ToldVip, ANewGradeTellsWhatItBrings) {
    application.client.vip.GetVipModel();
    Play(1s);
    Reports();
    application.client.vip.AddVipPoint(2'400);
    WaitFor([this] { return Sees<VipLevelUpView>(); });
    Play(1s);
    EXPECT_EQ(ReadPanel<VipLevelUpView>(),
              "You've reached a new VIP tier Tier 4 Emerald " + Advantages(4, "Yes") + " [OK] vip-4");
    EXPECT_EQ(Reports(), QStringList({"progress|emerald|purchase:2400:8000|", "level_up|emerald|platinum|"}));
}
