#include "app/Journey.h"
#include "game/player/CurrentUser.h"
#include "game/store/ProductInventory.h"
#include "screens/store/StoreView.h"
#include "support/ServiceWords.h"

namespace {

class StorePages : public Journey {
protected:
    explicit StorePages(const char* campaign = "none", const char* vipPoints = "5600")
        : Journey({.CompanionTime = 0ms,
                   .InvitationTime = 24h,
                   .Seed = 5,
                   .Words = {{{"player", "vip"}, vipPoints}, {{"campaign", campaign}, ""}}}) {
        WaitFor([this] { return application.client.products.ProductsLoaded(); });
        EnterStore();
    }

    void EnterStore() {
        TapButton(Symbol("shop"));
        WaitFor([this] { return Sees<StoreView>(); });
        Play(500ms);
    }
    QString Page(const char* tab) {
        Tap(tab);
        Play(500ms);
        return Read(*Find<StoreView>(Root()), Buttons::Read);
    }
};

class BrandPages : public StorePages {
protected:
    BrandPages() : StorePages("brands") {}
};

class NearTheNextGrade : public StorePages {
protected:
    NearTheNextGrade() : StorePages("none", "4950") {}
};

class StoreOnSale : public StorePages {
protected:
    StoreOnSale() : StorePages("sale") {}
};

} // namespace

TEST_F(StorePages, SayWhatEachProductBringsAndCosts) {
    EXPECT_EQ(Page("ui_store_tab_chips"),
              "evening-wall Mağaza (* Çip) [Bilet] [Sosyal Paket] chip 50.000 ticket 20 vip-3 Platin 37% 5.600/14.999"
              " [VIP ayrıcalıkların]"
              " chips-1-handful 50.000 crown 60.000 +9 VIP puanı [₺43,56]"
              " chips-2-two-stacks 120.000 crown 144.000 +19 VIP puanı [₺87,56]"
              " chips-3-three-stacks 350.000 crown 420.000 +49 VIP puanı [₺219,56]"
              " chips-4-sack 800.000 crown 960.000 +99 VIP puanı [₺439,56] En sevilen"
              " chips-5-tray 1.800.000 crown 2.160.000 +199 VIP puanı [₺879,56]"
              " chips-6-chest 3.200.000 crown 3.840.000 +299 VIP puanı [₺1319,56]"
              " chips-7-great-chest 6.000.000 crown 7.200.000 +499 VIP puanı [₺2199,56]"
              " chips-8-treasure-room 14.000.000 crown 16.800.000 +999 VIP puanı [₺4399,56]");
    EXPECT_EQ(Page("ui_store_tab_tickets"),
              "evening-wall Mağaza [Çip] (* Bilet) [Sosyal Paket] chip 50.000 ticket 20 vip-3 Platin 37% 5.600/14.999"
              " [VIP ayrıcalıkların]"
              " tickets-1-single 10 bilet crown 11 bilet +9 VIP puanı [₺43,56]"
              " tickets-2-fan 25 bilet crown 27 bilet +19 VIP puanı [₺87,56]"
              " tickets-3-bundle 70 bilet crown 77 bilet +49 VIP puanı [₺219,56]"
              " tickets-4-roll 160 bilet crown 176 bilet +99 VIP puanı [₺439,56]"
              " tickets-5-three-bundles 350 bilet crown 385 bilet +199 VIP puanı [₺879,56]"
              " tickets-6-case 800 bilet crown 880 bilet +399 VIP puanı [₺1759,56]");
    EXPECT_EQ(Page("ui_store_tab_social"),
              "evening-wall Mağaza [Çip] [Bilet] (* Sosyal Paket) chip 50.000 ticket 20 social-package"
              " 3 günlük Sosyal Paket tea Arkadaş masaları, özel mesajlar ve sınırsız sohbet."
              " experience-star Her oyunda 2 kat seviye puanı."
              " chip +20.000 çip Paketle birlikte 20.000 çip hediye. [Ücretsiz]");
}

TEST_F(StoreOnSale, SaysWhatIsCheaperToday) {
    EXPECT_EQ(Page("ui_store_tab_chips"),
              "evening-wall Mağaza (* Çip) [Bilet] [Sosyal Paket] chip 50.000 ticket 20 vip-3 Platin"
              " İndirimde alacağın çipin tamamı kartın üstünde yazar. [VIP ayrıcalıkların]"
              " chips-1-handful 50.000 crown 60.000 +9 VIP puanı [₺43,56]"
              " chips-2-two-stacks 120.000 240.000 [₺87,56]"
              " chips-3-three-stacks 350.000 crown 420.000 +49 VIP puanı [₺219,56]"
              " chips-4-sack 800.000 1.600.000 [₺439,56] En sevilen"
              " chips-5-tray 1.800.000 crown 2.160.000 +199 VIP puanı [₺879,56]"
              " chips-6-chest 3.200.000 6.400.000 [₺1319,56]"
              " chips-7-great-chest 6.000.000 crown 7.200.000 +499 VIP puanı [₺2199,56]"
              " chips-8-treasure-room 14.000.000 28.000.000 [₺4399,56]");
}

TEST_F(StorePages, SellWhatIsPressed) {
    const struct {
        const char* Tab;
        const char* Price;
        const char* Product;
        const char* Worth; // as the service is asked whether the player may buy it
        QStringList Reports;
    } cases[]{{"ui_store_tab_chips",
               "₺439,56",
               "chips_4",
               "interval=960000 type=chip",
               {"shop|main|||50000:20:1:5600:1:3|0|", "shop|chips_4||main|50000:20:1:5600:1:3|0|",
                "lobby||shop|package_name:chips_4|50000:20|960000|TRY:439.56"}},
              {"ui_store_tab_tickets",
               "₺219,56",
               "tickets_3",
               "interval=77 type=money",
               {"buy_ticket|main|||1010000:20:1:5699:1:3|0|", "buy_ticket|tickets_3||main|1010000:20:1:5699:1:3|0|",
                "lobby||shop|package_name:tickets_3|1010000:20|77|TRY:219.56"}}};
    for (const auto& [tab, price, product, worth, reports] : cases) {
        if (!Sees<StoreView>())
            EnterStore();
        ServiceWords web(application.standin.web);
        TakeReports({"view", "click", "purchase"});
        Tap(tab);
        Play(200ms);
        Buy(price);
        WaitFor([this] { return !Sees<StoreView>(); });
        Play(3s);
        ASSERT_FALSE(application.standin.accounts.Orders.empty());
        EXPECT_EQ(application.standin.accounts.Orders.back().ProductId, product);
        const QString player = " uid=" + application.client.user.UserId;
        EXPECT_EQ(web.Take({"fraud_check.php", "npe/mobile_callback.php"}),
                  QStringList({"POST fraud_check.php " + (worth + player),
                               "POST npe/mobile_callback.php platform=android retry=0" + player}));
        EXPECT_EQ(application.outside.calls.all.filter("Send purchase"),
                  QStringList(QString("Attribution Send purchase af_revenue=%1 af_currency=TRY af_receipt_id=%2"
                                      " af_order_id=%2")
                                  .arg(QString(price).mid(1).replace(',', '.'), product)));
        application.outside.calls.all.clear();
        EXPECT_EQ(TakeReports({"view", "click", "purchase"}), reports);
    }
}

TEST_F(BrandPages, TakeACodeForWhatTheBrandGives) {
    for (const auto& [brand, tabs, chips] : {std::tuple("PEPSI", "(* PEPSI) [VODAFONE] [FRITOLAY] [GILLETTE]", 1),
                                             {"VODAFONE", "[PEPSI] (* VODAFONE) [FRITOLAY] [GILLETTE]", 0},
                                             {"FRITOLAY", "[PEPSI] [VODAFONE] (* FRITOLAY) [GILLETTE]", 1}}) {
        TapButton(brand);
        Play(500ms);
        const QString page = Read(*Find<StoreView>(Root()), Buttons::Read);
        EXPECT_EQ(page.section("[Sosyal Paket] ", 1).section(" chip ", 0, 0), tabs);
        EXPECT_EQ(page.count(">25.000<"), chips) << "what its code brings: " << brand;
        EXPECT_TRUE(page.endsWith(" Kodunu yaz [Gönder]"));
    }
    ServiceWords web(application.standin.web);
    TakeReports({"direct_sale"});
    Write("ui_store_partner_code_hint", "4711");
    Tap("ui_button_send");
    WaitFor([this] { return !Sees<StoreView>(); });
    Play(3s);
    EXPECT_EQ(web.Take({"partner/code/"}),
              QStringList("POST partner/code/3 dtype=1 pepsi_ticket=4711 ref_page=mobile_fritolay"));
    EXPECT_EQ(TakeReports({"direct_sale"}), QStringList("coupon|FRITOLAY||4711|50000:20:1:5600:1:3|25000|"));
}

TEST_F(StorePages, TellWhatBecameOfAPayment) {
    Page("ui_store_tab_chips");
    TakeReports({"purchase_retargeting", "purchase"});
    for (const auto& [answer, message] :
         {std::pair("Decline the card", "Ödeme tamamlanmadı, senden para alınmadı. Başka bir yolla yeniden dene."),
          {"Pay in cash", "Ödemen henüz onaylanmadı. Onaylanınca aldıkların kendiliğinden yüklenecek."}}) {
        Buy("₺439,56", answer);
        WaitFor([this] { return Sees<MessageView>(); });
        Play(1s);
        EXPECT_EQ(Find<MessageView>(Root())->Message(), message);
        TapButton(Symbol("close"));
        Play(500ms);
    }
    TapButton("₺219,56");
    WaitFor([this] { return Sees<PaySheetView>(); });
    EXPECT_EQ(Read(*Find<PaySheetView>(Root())), "Test store 350000 chips ₺219.56");
    Play(100ms);
    TapButton(Symbol("close"));
    Play(1s);
    EXPECT_EQ(Read(*Find<StoreView>(Root()), Buttons::Read).section("4399,56] ", 1),
              "Kararsız mı kaldın? Acelesi yok, paketin burada."
              " chips-3-three-stacks 350.000 crown 420.000 +49 VIP puanı [₺219,56]");
    EXPECT_FALSE(Sees<MessageView>());
    Buy("₺219,56"); // on the card that is shown once more
    WaitFor([this] { return !Sees<StoreView>(); });
    Play(3s);
    EXPECT_EQ(TakeReports({"purchase_retargeting", "purchase"}),
              QStringList({"see|chips_3||shop|50000:20:1:5600:1:3|0|", "click|chips_3||shop|50000:20:1:5600:1:3|0|",
                           "lobby||purchase_retargeting|package_name:chips_3|50000:20|420000|TRY:219.56"}));
    TakeLog();
}

TEST_F(NearTheNextGrade, APurchaseMakesTheNextOneBetter) {
    const QString first = "chips-1-handful 50.000 crown ";
    EXPECT_TRUE(Page("ui_store_tab_chips").contains(first + "55.000 "));
    Buy("₺439,56");
    WaitFor([this] { return !Sees<StoreView>(); });
    Play(5s);
    application.navigation.OnBack(); // the new grade is celebrated
    Play(1s);
    EnterStore();
    EXPECT_TRUE(Page("ui_store_tab_chips").contains(first + "60.000 "));
}
