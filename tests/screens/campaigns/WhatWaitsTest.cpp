/*
 * Gives one player many waiting popups and checks the order in which they open, closing each by
 * going back. ReadPopup collects the text of the popup on top, and the joined texts are compared
 * as one list, so a wrong order, a missing popup and an extra one all show up. The second fixture
 * has just the gift and the two notices and accepts them instead, checking the request, the chips
 * and the pages opened.
 */
#include "app/Journey.h"
#include "game/player/ExperimentService.h"
#include "game/store/ProductInventory.h"
#include "screens/campaigns/IntroductionPopup.h"
#include "screens/campaigns/OfferPopup.h"
#include "support/ServiceWords.h"
#include "support/StoppedClock.h"
#include "window/Browser.h"

namespace {

// Much waits for this player, and comes one after the other.
class WhatWaits : StoppedClock, public Journey {
protected:
    WhatWaits()
        : Journey({.CompanionTime = 0ms,
                   .InvitationTime = 24h,
                   .Seed = 5,
                   .Words = {{{"event", "bonus"}, ""},
                             {{"event", "express"}, "open"},
                             {{"campaign", "notices"}, ""},
                             {{"campaign", "sunday"}, ""},
                             {{"campaign", "chosen"}, ""},
                             {{"campaign", "wall"}, ""},
                             {{"ads", "offers"}, "both"},
                             {{"player", "level"}, "24"}}}) {
        WaitFor([this] { return application.client.products.ProductsLoaded(); });
        // Set before the offer wall is shown; the 3 comes back in its text as \"x3\" and \"3 kat
        // ödül\".
        application.client.experiments.TapjoyPromoMultipliersExperiment.TapjoyPromoMultiplierAmount = 3;
    }

    QString ReadPopup() {
        Play(1s);
        Look();
        // Takes the last panel found, since a later popup may lie over one that is still open, as
        // with the question asked on closing an offer.
        return Steady(Read(*FindAll<PanelView>(Root()).back(), Buttons::Read));
    }
};

class TwoNotices : public Journey {
protected:
    TwoNotices() : Journey({.Seed = 5, .Words = {{{"event", "bonus"}, "coming"}, {{"campaign", "notices"}, ""}}}) {}
};

} // namespace

TEST_F(WhatWaits, ComesByItsRank) {
    // The campaigns start quiet; Refresh has to follow for the menu's card to take up the change.
    Campaigns::Instance().isQuiet = false;
    Campaigns::Instance().Refresh();
    EXPECT_TRUE(ButtonWith(*Root(), Localization::Localized("you_chosen_campaign_button_title")))
        << "of several offers the menu's card shows the rarest";
    OfferCampaigns(CampaignShowLocation::MainFirstEnter);
    QStringList popups;
    // Eleven popups are expected. The bound of 14 ends the loop if one keeps coming back, so the
    // comparison can show which.
    for (int i = 0; i < 14 && Campaigns::Instance().IsOpen(); ++i) {
        popups += ReadPopup();
        // Going back buys and claims nothing. For the chosen offer it first brings a last question
        // with the same price, which counts as a popup of its own.
        application.navigation.OnBack();
        Play(2s);
    }
    // For level 24 the bonus is 2.000 + 4.800 + 600 = 7.400, with no tier to raise it; the video's
    // 50% makes it 11.100.
    EXPECT_EQ(popups.join('\n'),
              "Bayramın kutlu olsun! Bu çipler bizden. 10.000 çip [Al]\n"
              "Kullanım koşullarımız yenilendi. [Oku] [Tamam]\n"
              "Gizlilik politikamız yenilendi. [Oku] [Tamam]\n"
              "Günlük bonusun daily-chest-open daily-day-today chip-pile 2.000 Bugün geldiğin için"
              " daily-day-next chip-heap 2.500 Yarın gelirsen experience-star Seviyen için 4.800"
              " heart Arkadaşların için 600 Toplam chip 7.400"
              " [Videolu bonus +%50 11.100 çip] [Bonusu al 7.400 çip]\n"
              "offer-sunday discount-burst-ruby %40 Pazar keyfi 10.000.000 çip al, üstüne 10.000.000 çipe kadar"
              " sürpriz hediye bizden. chip 10.000.000 ₺732,6 [₺439,56] 00:02\n"
              "offer-you-are-chosen discount-burst-ruby %40 Misafir1001 Bugün seni seçtik 20.000.000 çip al, üstüne"
              " 100.000.000 çipe kadar sürpriz hediye bizden. chip 20.000.000 ₺1465,93 [₺879,56] 00:02\n"
              "chip 20.000.000 Kapanmadan bir kez daha bak: ₺879,56 [Satın al] 00:02\n"
              "Teklif ödülün geldi: 7.500 Çip [Tamam]\n"
              "Teklif ödülün geldi: 3 Bilet [Tamam]\n"
              "chips-6-chest discount-burst-ruby x3 Ücretsiz çip Bir teklif seç, tamamla; ödülün şimdi katlanıyor."
              " [3 kat ödül]\n"
              "express-engine-picture Ekspres 47:59 [Trene bin]");
    TakeLog();
}

TEST_F(TwoNotices, LeadToTheirPagesAndAGiftIsCollected) {
    // Created before the notices are opened, so that it has the pages of both when they are
    // compared at the end.
    const Browser browser;
    ServiceWords web(application.standin.web);
    const int64_t before = ShownChips();
    OfferCampaigns(CampaignShowLocation::MainFirstEnter);
    WaitFor([this] { return Sees<MessageView>(); });
    Play(1s);
    TapMainAnswer();
    // Gives the request and the counting of the chips time to finish before both are checked.
    Play(5s);
    EXPECT_EQ(web.Take({"popup/gift"}), QStringList("GET popup/gift popup_name=feast"));
    EXPECT_EQ(ShownChips(), before + 10'000);
    for (int notice = 0; notice < 2; ++notice) {
        WaitFor([this] { return Sees<MessageView>(); });
        Play(1s);
        Tap("ui_notice_read");
        Play(1s);
        // Reading opens the page but leaves the notice up, so it still has to be answered before
        // the next can come.
        TapMainAnswer();
        Play(1s);
    }
    const QString site = application.standin.web.server.Url();
    EXPECT_EQ(browser.pages, QStringList({site + "/tr/legal/terms-of-service", site + "/tr/privacy/policy"}));
}
