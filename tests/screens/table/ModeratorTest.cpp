#include "app/HeardRequests.h"
#include "screens/table/ToldTable.h"
#include "screens/table/moderator/AdminTools.h"
#include "screens/table/rounds/ResultPopup.h"

#include <QClipboard>
#include <QGuiApplication>

TEST_F(ToldTable, AModeratorSeesAHandAndPunishesItsPlayer) {
    application.client.user.Status = 3;
    SitDown(GameType::Basic);
    HeardRequests requests{application};
    TapTable(Table().Places().seats[3].center());
    WaitFor([this] { return Sees<AdminView>(); });
    EXPECT_EQ(requests.Take().filter("Admin"), QStringList(R"(AdminGetUserHandRequest {"Position":1})"));
    Server().TellAll(AdminGetUserHandResponse{{}, {4, -1, 20, 44}, {}, 86});
    Play(500ms);
    EXPECT_EQ(Read(*Find<AdminView>(Root()), Buttons::Read),
              "student-square-glasses gold Kemal -22 [Numarayı kopyala] red-5 blue-8 yellow-6 86 [Sohbet yasağı] "
              "[Kısa yasak] [Yasak: küfür] [Yasak: anlaşmalı oyun] [Yasak: şikâyet]");
    Tap("ui_admin_copy");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "-22");

    const struct {
        const char* button;
        int status;
        int reason;
    } cases[]{{"ui_admin_chat_ban", 70, 0},
              {"ui_admin_temporary_ban", 80, 0},
              {"ui_admin_swear_ban", 90, 0},
              {"ui_admin_collusion_ban", 90, 4},
              {"ui_admin_complaint_ban", 90, 10}};
    for (const auto& [button, status, reason] : cases) {
        Tap(button);
        EXPECT_EQ(requests.Take().filter("Admin"),
                  QStringList(
                      QString(R"(AdminChangeUserStatusRequest {"UserId":-22,"Status":%1,"Reason":%2,"SuspendTill":0})")
                          .arg(status)
                          .arg(reason)));
    }
    Server().TellAll(GameResultResponse{{}, 60, {{"-23", "Elif", 0, 0, 27, true, 15'000, 20, 40}}});
    WaitFor([this] { return Sees<ResultView>(); });
    Play(500ms);
    EXPECT_FALSE(Sees<AdminView>());
    TakeLog();
}

TEST(AdminView, ShowsTheHandAsItLies) {
    constexpr int32_t indicator = 5; // so that the red seven is the okey
    std::vector<int32_t> hand{0, -1, indicator + 1, Tile::EmptyTileId, Tile::FirstFakeJokerId};
    hand.resize(40, -1);
    AdminView view;
    view.SetTiles(hand, ModeRules::Of(GameType::Basic), indicator, 21);
    const QStringList tiles = view.property("tiles").toStringList();
    EXPECT_EQ(tiles.size(), 32);
    EXPECT_EQ(tiles.first(5), QStringList({"red-1", "", "okey-red-7", "back", "fake"}));

    view.SetTiles({indicator + 14}, ModeRules::Of(GameType::Risky), indicator, 0);
    EXPECT_EQ(view.property("tiles").toStringList(), QStringList({"times-blue-7"}))
        << "the new list replaces the old one";
}

TEST_F(SlowTableJourney, AHandMayComeWhenTheModeratorHasTurnedAwayFromIt) {
    application.client.user.Status = 3;
    application.client.game.Send(PlayNowRequest());
    WaitFor([this] { return Sees<TableView>() && Table().GetTable() && Rack().GetRackList().Count() > 0; });
    PlayUntilSeatsAreSeen();
    TapTable(Table().Places().seats[1].center());
    WaitFor([this] { return Sees<AdminView>(); });
    TapButton(Symbol("close"));
    Play(100ms);
    application.standin.games.TellAll(AdminGetUserHandResponse{{}, {1, 2, 3}, {}, 6});
    Play(100ms);
    EXPECT_FALSE(Sees<AdminView>());
    TakeLog();
}
