#include "debug/console/Console.h"
#include "app/Journey.h"
#include "game/connection/GameService.h"
#include "game/player/CurrentUser.h"
#include "screens/links/DeepLinker.h"
#include "screens/store/StoreView.h"

#include <QTest>

namespace {

struct ConsoleJourney : Journey {
    ConsoleView* Pages() { return Find<ConsoleView>(Root()); }
    QStringList Names() { return Pages()->property("pages").toStringList(); }
    void OpenPage(const QString& name) {
        if (!Pages())
            TapButton(Symbol("settings"));
        ASSERT_TRUE(Pages());
        Q_EMIT Pages()->pageWanted(static_cast<int>(Names().indexOf(name)));
    }
    void Leave() {
        if (Pages())
            Q_EMIT Pages()->closePressed();
        Frame();
    }
    void Press(const QString& name, const QString& value = {}) { // or set it
        for (int row = 0; row < Rows().rowCount(); ++row) {
            if (Text(row, "name") == name)
                return Pages()->set(row, value);
        }
        FAIL() << "There is no " << name.toStdString();
    }
    QAbstractItemModel& Rows() { return *Pages()->property("rows").value<QAbstractItemModel*>(); }
    QString Text(int row, const char* role) {
        return Rows().data(Rows().index(row, 0), Rows().roleNames().key(role)).toString();
    }
    void LogInAgain() {
        Leave();
        Play(1s); // until it has opened
        if (Sees<MessageView>())
            TapMainAnswer();
        WaitFor([this] {
            return Sees<MainView>() && application.client.game.IsConnected() && !application.tileTransition.IsActive();
        });
        Play(1s);
    }

    const Console console{
        {application.client, application.panels, application.texts, application.connectivity, application.servers}};
};

} // namespace

TEST_F(ConsoleJourney, BringsTheGameIntoEachStateAndBack) {
    OpenPage("Connection");
    Press("SetOffline");
    Leave();
    Tap("ui_menu_play_now");
    WaitFor([this] { return Sees<MessageView>(); }); // the game says so
    TakeLog();
    OpenPage("Connection");
    Press("ClearFlags");
    LogInAgain();

    OpenPage("Connection");
    Press("ShowTileTransition");
    Press("ShowTileTransition");
    Play(2s);
    EXPECT_TRUE(application.tileTransition.IsActive());
    Press("HideTileTransition");
    Play(2s);
    EXPECT_FALSE(application.tileTransition.IsActive());

    OpenPage("Deep link");
    Press("DeepLinkType", "LocalBuyChips");
    Press("SetDeepLink");
    EXPECT_TRUE(DeepLinker::Instance().HasLink());
    Press("ClearDeepLink");
    EXPECT_FALSE(DeepLinker::Instance().HasLink());
    Press("ProcessDeepLink");
    WaitFor([this] { return Sees<StoreView>(); });
    Play(1s);
    QTest::keyClick(&application.window, Qt::Key_Back);
    Play(1s);

    const int64_t chips = application.client.user.Chips;
    OpenPage("HUD");
    Press("LoseChipOnly");
    Press("EarnChipOnly");
    Play(8s);
    EXPECT_EQ(application.client.user.Chips, chips); // they were not his

    OpenPage("Maintenance");
    Press("SetUnderMaintenance");
    WaitFor([this] { return Sees<MessageView>(); });
    Leave();
    Play(1s);
    TapMainAnswer();
    Play(1s);
    OpenPage("Connection");
    Press("Disconnect");
    WaitFor([this] { return Sees<MessageView>(); });
    LogInAgain();
}
