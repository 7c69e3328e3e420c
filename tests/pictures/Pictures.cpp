#include "app/Application.h"
#include "game/LoginIdentity.h"
#include "game/messages/RiskyMessages.h"
#include "screens/doors/LessonVisit.h"
#include "screens/login/LoginController.h"
#include "screens/table/felt/TableView.h"
#include "screens/tutorial/LessonEndPopup.h"
#include "sdk/core/Retire.h"
#include "sdk/core/Traffic.h"
#include "standin/desks/RiskyDesk.h"
#include "standin/game/AutoPlayer.h"
#include "support/AnimationHand.h"
#include "window/Pupil.h"

#include <QDir>
#include <QGuiApplication>
#include <QPainter>
#include <QQmlComponent>

namespace {

constexpr auto usage = R"(Draws any panel with its sample data, or a table in the middle of a game, to a picture:

    okey_pictures StorePanel store.png 1920x1080 tr
    okey_pictures Table table.png 1920x1080 tr 40

The number is how many turns the player has had; with "others" behind it the next one plays. A kind of table may follow:
"risky", "vorid51", "tournament", or "watch" for a table where the player has no seat.

    okey_pictures all FOLDER [LoginPanel HudView …]

draws these panels, or all: for each one sheet with both languages at 4:3, 16:9 and 21:9.

    okey_pictures lessons FOLDER 1920x1080 tr

draws every page of the lessons.

    okey_pictures GalleryPanel x.png

draws tests/pictures/GalleryPanel.qml as it lies on the disk: any layout can be put there and looked at without a build.
)";

void Pass(std::chrono::milliseconds time) {
    for (auto passed = 0ms; passed < time; passed += 16ms) {
        do
            QCoreApplication::processEvents();
        while (!Traffic::IsQuiet());
        FrameClock::Instance().Advance(16ms);
        AnimationHand::Instance().Move(16ms);
    }
}

// The player's own turns, by the same calls as the finger's. Stops in the middle of one.
void Play(Application& application, int turns, bool untilOthersPlay, const QString& kind) {
    if (kind == "vorid51") {
        application.client.game.Send(Vorid51EnterRequest());
        application.client.game.Send(RiskyPlayNowRequest{RiskyDesk::AnyVorid51});
    } else if (kind == "risky") {
        application.client.game.Send(RiskyEnterRequest());
        application.client.game.Send(RiskyPlayNowRequest{RiskyDesk::AnyRisky});
    } else if (kind == "tournament") {
        application.client.game.Send(IdentityOf<TournamentEnterRequest>(application.client));
        application.client.game.Send(TournamentJoinRoomRequest{28});
        application.client.game.Send(PlayNowRequest());
    } else {
        application.client.game.Send(PlayNowRequest());
    }
    for (int i = 0; turns > 0 && i < 5000; ++i) {
        Pass(160ms);
        TableView* view = Find<TableView>(application.window.contentItem());
        PlayerRack* rack = view && view->GetTable() ? view->GetTable()->GetPlayerRack() : nullptr;
        if (!rack || !rack->IsOnTurn())
            continue;
        if (!rack->MayDraw() && --turns == 0 && !untilOthersPlay)
            return rack->SmartSort();
        AutoPlayer::PlayOn(*view->GetTable());
    }
}

void Watch(Application& application) {
    application.client.game.Send(JoinRoomRequest{1});
    Pass(1s);
    application.client.game.Send(JoinBasicTableAsSpectatorRequest{application.standin.games.Tables().front()->Id()});
    Pass(25s);
}

// Some are read beside the main thread.
void AwaitPictures(PanelView& panel) {
    constexpr int isLoading = 2; // Image.Loading
    while (std::ranges::any_of(FindAll<QQuickItem>(&panel),
                               [](const QQuickItem* item) { return item->property("status").toInt() == isLoading; }))
        QCoreApplication::processEvents();
}

std::shared_ptr<PanelView> ShowSample(Application& application, const PanelRow& row) {
    const auto panel = application.panels.Create(row.name);
    if (!panel)
        qFatal("%s cannot be shown", qPrintable(NameOf(row.name)));
    row.showSample(*panel);
    Pass(32ms);
    application.window.grabWindow(); // lays out its lists
    Pass(600ms);                     // until it has sprung open
    AwaitPictures(*panel);
    return panel;
}

void DrawSheet(Application& application, const PanelRow& row, const QString& file) {
    constexpr std::array widths{1440, 1920, 2520};
    constexpr int height = 1080;
    constexpr int gap = 16;
    QImage sheet(widths[0] + widths[1] + widths[2] + 2 * gap, 2 * height + gap, QImage::Format_RGB32);
    sheet.fill(Qt::white);
    QPainter painter(&sheet);
    int y = 0;
    for (const char* language : {"tr", "en"}) {
        application.texts.Switch(language);
        int x = 0;
        for (const int width : widths) {
            application.window.resize(width, height);
            Pass(16ms);
            const auto panel = ShowSample(application, row);
            painter.drawImage(x, y, application.window.grabWindow());
            Retire(panel);
            x += width + gap;
        }
        y += height + gap;
    }
    sheet.scaledToWidth(sheet.width() / 2, Qt::SmoothTransformation).save(file);
}

void DrawLessons(Application& application, const QString& folder) {
    QDir().mkpath(folder);
    QQuickItem* const root = application.window.contentItem();
    for (const LessonKind lesson : {LessonKind::FirstGame, LessonKind::Risky, LessonKind::Tournament}) {
        Visits::Open(LessonVisit{lesson, lesson == LessonKind::FirstGame});
        Pass(500ms);
        Pupil pupil(application.window);
        QString page;
        int pages = 0;
        while (!Find<LessonEndView>(root)) {
            const QString speech = pupil.Guide()->property("speech").toString();
            if (pupil.Guide()->property("isSpeaking").toBool() && std::exchange(page, speech) != speech) {
                Pass(1s);
                application.window.grabWindow().save(
                    QString("%1/%2-%3.png").arg(folder, NameOf(lesson)).arg(++pages, 2, 10, QChar('0')));
            }
            pupil.Follow();
            Pass(500ms);
        }
        Q_EMIT Find<LessonEndView>(root)->playPressed();
        Pass(1s);
    }
}

// An unknown name draws nothing, and the program says so by its exit code.
bool DrawSheets(Application& application, const QString& folder, const QStringList& names) {
    QDir().mkpath(folder);
    qsizetype drawn = 0;
    for (const PanelRow& row : application.panels.Rows()) {
        const QString name = NameOf(row.name);
        if (!names.isEmpty() && !names.contains(name))
            continue;
        DrawSheet(application, row, folder + '/' + name + ".png");
        ++drawn;
    }
    return names.isEmpty() || drawn == names.size();
}

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    const QGuiApplication gui(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    if (arguments.size() < 3) {
        std::fputs(usage, stderr);
        return 1;
    }
    AnimationHand animations;
    StandinSettings quick;
    quick.ThinkTime = quick.StartTime = quick.SearchTime = 200ms;
    quick.CompanionTime = 50ms;
    quick.Seed = 3;
    Application application({.standin = quick});
    application.window.show();
    if (arguments[1] == "all")
        std::_Exit(DrawSheets(application, arguments[2], arguments.mid(3)) ? 0 : 1);
    const QStringList size = arguments.value(3, "1920x1080").split('x');
    application.window.resize(size[0].toInt(), size[1].toInt());
    application.texts.Switch(arguments.value(4, "tr"));
    if (arguments[1] == "lessons") {
        DrawLessons(application, arguments[2]);
        std::_Exit(0);
    }
    std::shared_ptr<PanelView> panel;
    if (const int turns = arguments.value(5).toInt(); turns > 0) {
        application.Start();
        Pass(500ms);
        LoginController::Instance().LogIn(LoginType::Guest);
        Pass(8s);
        if (arguments.last() == "watch")
            Watch(application);
        else
            Play(application, turns, arguments.value(6) == "others", arguments.last());
    } else if (arguments[1] == "GalleryPanel") {
        QQmlComponent gallery(&application.engine, QUrl::fromLocalFile(OKEY_GALLERY));
        if (gallery.isError())
            qFatal("%ls", qUtf16Printable(gallery.errorString()));
        panel = std::shared_ptr<PanelView>(qobject_cast<PanelView*>(gallery.create()));
        panel->setParentItem(application.window.contentItem());
        application.window.resize(panel->size().toSize()); // it is longer than any screen
    } else {
        const auto& rows = application.panels.Rows();
        const auto row = std::ranges::find(rows, arguments[1], [](const PanelRow& each) { return NameOf(each.name); });
        if (row == rows.end())
            qFatal("There is no panel %s", qPrintable(arguments[1]));
        panel = ShowSample(application, *row);
    }
    Pass(400ms);
    std::_Exit(application.window.grabWindow().save(arguments[2]) ? 0 : 1); // without a search for leaks
}
