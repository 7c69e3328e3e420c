#include "app/Visitor.h"
#include "screens/menu/MainController.h"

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
    for (Play(500ms); Sees<LoginView>(); Play(500ms)) {
        EXPECT_TRUE(Shown().endsWith("% Masa hazırlanıyor")) << Shown().toStdString();
        shares.push_back(Shown().section('%', 0, 0).section(' ', -1).toInt());
    }
    ASSERT_GE(shares.size(), 5u);
    EXPECT_GT(shares.front(), 0);
    EXPECT_LT(shares[1], 100) << "the game server has not answered yet";
    EXPECT_TRUE(std::ranges::is_sorted(shares));
    EXPECT_EQ(shares.back(), 100);
}
