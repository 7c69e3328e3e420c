#include "app/Visitor.h"
#include "screens/login/AccountSelectPopup.h"
#include "screens/login/LegalPopup.h"
#include "window/Browser.h"

namespace {

class LoginScreen : public Visitor {
protected:
    LoginScreen() : Visitor({.standin = WithoutBonus({.Seed = 5})}) {}

    QString Shown() { return Read(*Find<LoginView>(Root()), Buttons::Read); }
};

} // namespace

TEST_F(LoginScreen, ShowsTheWaysInAndThenHowFarTheLoginHasCome) {
    Start();
    Look();
    EXPECT_EQ(Shown(), "evening-town [Misafir girişi] [Facebook ile gir] [Bize yaz]");
    ASSERT_TRUE(application.standin.games.refusals.Add(QString::number(LoginRequest::Code) + ":late=3:once"));
    Tap("guest_login");
    std::vector<int> shares;
    for (Play(500ms); Sees<LoginView>() && shares.size() < 40; Play(500ms)) {
        EXPECT_TRUE(Shown().endsWith("% Masa hazırlanıyor")) << Shown().toStdString();
        shares.push_back(Shown().section('%', 0, 0).section(' ', -1).toInt());
    }
    ASSERT_GE(shares.size(), 5u);
    EXPECT_GT(shares.front(), 0);
    EXPECT_LT(shares[1], 100) << "the game server has not answered yet";
    EXPECT_TRUE(std::ranges::is_sorted(shares));
    EXPECT_EQ(shares.back(), 100);
}

TEST_F(LoginScreen, OfTwoAccountsEachTellsWhatItHolds) {
    Start();
    const auto popup = Make<AccountSelectPopup>(std::vector<ExistingGuestUser>{
        {"own", "", "", {"-5", "Misafir 1204", 52'000, 3}}, {"other", "", "", {"-9", "Mert Özgüler", 1'284'500, 24}}});
    application.navigation.Open(popup);
    WaitFor([this] { return Sees<AccountSelectView>(); });
    Play(500ms);
    EXPECT_EQ(Read(*Find<AccountSelectView>(Root()), Buttons::Read),
              "İki hesap bulduk. Hangisiyle devam edelim? [default gold 3 Misafir 1204 chip 52.000] "
              "[default gold 24 Mert Özgüler chip 1,28 M]");
    const Task<QString> choice = popup->GetChoice();
    TapButton("Mert Özgüler");
    ASSERT_TRUE(choice.HasEnded());
    EXPECT_EQ(ResultOf(choice), "other");
}

TEST_F(LoginScreen, NewTermsAreReadWithTheirPages) {
    const Browser browser;
    application.standin.games.hasNewTerms = true;
    Start();
    Tap("guest_login");
    WaitFor([this] { return Sees<LegalView>(); });
    Play(500ms);
    EXPECT_EQ(Read(*Find<LegalView>(Root()), Buttons::Read),
              "Koşullarımız yenilendi Kullanım koşullarımız ve gizlilik politikamız yenilendi. Devam etmeden önce bir "
              "göz at. [Kullanım koşulları] [Gizlilik politikası] [Kabul et]");
    Tap("ui_legal_privacy");
    Tap("ui_legal_terms");
    Play(100ms);
    ASSERT_EQ(browser.pages.size(), 2);
    EXPECT_TRUE(browser.pages[0].endsWith("/privacy/policy")) << browser.pages[0].toStdString();
    EXPECT_TRUE(browser.pages[1].endsWith("/legal/terms-of-service")) << browser.pages[1].toStdString();
}
