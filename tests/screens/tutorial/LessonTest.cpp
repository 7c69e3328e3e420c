/*
 * Plays the lessons through in a real window and checks what the hostess says, what her lights
 * show, how a lesson ends and what is remembered of it. Begin opens a lesson and hands back the
 * task that will carry its end; PlayToTheEnd then lets the pupil follow the guide until the end
 * view appears, and notes the pages on the way. Other tests drive the same loop by hand to stop at
 * a certain page and leave there. Time moves through Play, so an effect can be looked for once
 * enough of it has been played.
 */
#include "app/Application.h"
#include "screens/doors/LessonVisit.h"
#include "screens/table/felt/TileView.h"
#include "screens/tutorial/LessonController.h"
#include "screens/tutorial/LessonEndPopup.h"
#include "support/Frames.h"
#include "window/Pictures.h"
#include "window/Pupil.h"

#include <QRegularExpression>

#include <gtest/gtest.h>

namespace {

class Lessons : public testing::Test {
protected:
    // Comes back after half a second with the lesson still running. Ask the task HasEnded before
    // reading its result.
    Task<LessonEnd> Begin(LessonKind lesson, bool isBeforeLogin = false) {
        const Task<LessonEnd> end = Visits::Open(LessonVisit{lesson, isBeforeLogin});
        Play(500ms);
        return end;
    }

    QQuickItem* Root() { return application.window.contentItem(); }
    bool IsAtItsEnd() { return Find<LessonEndView>(Root()) != nullptr; }
    // Knows the button by its non-empty symbol property and gives null when none is visible, which
    // the tests use to check that a lesson cannot be left yet.
    QQuickItem* Cross() { // the hostess's only button without a word
        const auto items = FindAll<QQuickItem>(pupil.Guide());
        const auto cross = std::ranges::find_if(items, [](const QQuickItem* item) {
            return item->isVisible() && !item->property("symbol").toString().isEmpty();
        });
        return cross == items.end() ? nullptr : *cross;
    }

    // What is seen in the lights, one after another: tiles and words.
    QString Lit() {
        static const QRegularExpression guest("M\\d{6}"); // a name drawn by lot
        QStringList lights;
        const auto items = FindAll<QQuickItem>(Root());
        for (const QQuickItem* light : items) {
            if (!light->isVisible() || light->property("modelData").typeId() != QMetaType::QRectF)
                continue;
            // The key is the rounded place, x before y, so the map itself sorts from left to right
            // and things at the same place meet in one entry.
            std::map<std::pair<double, double>, const QQuickItem*> seen; // from the left; of a pile the uppermost tile
            for (const QQuickItem* item : items) {
                const bool isTile = item->inherits("TileView");
                const QRectF place = item->mapRectToItem(light, item->boundingRect());
                // For a tile it is enough that its centre lies in the light, so one that sticks
                // out over the edge still counts. A text must lie inside as a whole, or words that
                // are merely touched would be read too.
                const QRectF needed = isTile ? QRectF(place.center(), QSizeF(1, 1)) : place;
                // The hostess's own texts are left out, since her speech is noted separately and
                // may lie within a light.
                if ((!isTile && !item->inherits("QQuickText")) || !item->isVisible()
                    || pupil.Guide()->isAncestorOf(item) || !light->boundingRect().contains(needed))
                    continue;
                // A new entry starts as null and is filled right below. It must be made after the
                // checks above, because the loop over the map reads through each pointer.
                const QQuickItem*& upper = seen[{std::round(place.x()), std::round(place.y())}];
                if (!upper || upper->z() < item->z())
                    upper = item;
            }
            QStringList words;
            for (const auto& [place, item] : seen)
                words += item->property(item->inherits("TileView") ? "face" : "text").toString();
            // simplified closes the gap that a removed guest name leaves: "30 M123456 100.000"
            // becomes "30 100.000".
            lights += words.join(' ').remove(guest).simplified();
        }
        return lights.join(" | ");
    }

    // The guide waits for the pupil when it holds an expected answer or a hand that shows a move.
    // In between, while others play or tiles move, both are empty and there is nothing to follow.
    bool IsAsked() {
        const LessonGuide* guide = pupil.Guide();
        return !IsAtItsEnd()
               && (!guide->property("answer").toString().isEmpty() || !guide->property("hand").toList().isEmpty());
    }
    // One page may ask for several moves in a row. It is noted at the first of them, with the
    // lights of that moment; as long as the speech stays the same, later moves add nothing.
    void ReadPage() {
        const QString speech = pupil.Guide()->property("speech").toString();
        if (pages.isEmpty() || !pages.last().startsWith(speech))
            pages += speech + " -> " + Lit();
    }

    // Looks every half second whether a move is asked for and makes it. The restless pupil first
    // tries other things up to four times per step, also while nothing is asked. The limit of 400
    // steps turns a lesson that is stuck into a failure instead of a test without end.
    void PlayToTheEnd(bool isRestless) {
        pages.clear();
        for (int step = 0; step < 400 && !IsAtItsEnd(); ++step) {
            for (int i = 0; i < 4 && isRestless && !IsAtItsEnd(); ++i) {
                pupil.BeRestless();
                Play(100ms);
            }
            if (IsAsked()) {
                // Must come before the resize and before the move, since both change what lies in
                // the lights.
                ReadPage();
                if (!isRestless && step % 2 == 0) { // the window changes its shape: the hand must follow the table
                    application.window.resize(640, 480);
                    Play(200ms);
                }
                pupil.Follow();
                // Back to the usual shape after the move, so that the next page is read in the
                // same layout whether or not this step had changed it.
                application.window.resize(640, 360);
            }
            Play(500ms);
        }
        ASSERT_TRUE(IsAtItsEnd()) << pupil.Guide()->property("speech").toString().toStdString();
    }

    Application application{ApplicationSettings()};
    // Declared after the application, because it is built on that window and has to be gone before
    // it.
    Pupil pupil{Small(application.window)};
    QStringList pages;
};

} // namespace

// On each page: what the hostess says, and what lies in the light.
TEST_F(Lessons, LeadFromTheFirstPageToTheLast) {
    struct Page {
        const char* says;
        const char* lit;
    };
    // Where whole sets are lit, the number beside them is their sum. On page 5 three eights make
    // 24, three nines 27 and red 8 to 12 make 50, together 101.
    const std::vector<Page> first{
        {"tutorial_page_1", ""},
        {"tutorial_page_2", "yellow-1 yellow-2 yellow-4 yellow-5 | yellow-3"},
        {"tutorial_page_3", "Geri bırak | 66"},
        {"tutorial_page_4", "red-12 red-11 red-9 red-8 | 20"},
        {"tutorial_page_5",
         "blue-8 black-8 yellow-8 | blue-9 black-9 yellow-9 | red-12 red-11 red-10 red-9 red-8 | 101"},
        {"tutorial_page_6",
         "blue-8 black-8 yellow-8 | blue-9 black-9 yellow-9 | red-12 red-11 red-10 red-9 red-8 | Seri aç 101"},
        {"tutorial_page_7", "blue-12 blue-13 blue-1"},
        {"tutorial_page_8", "blue-1 | "},
        {"tutorial_page_9", "red-9 | blue-9 black-9 yellow-9 | 30 Nermin 100.000 +101"},
        {"tutorial_page_10", "yellow-1 yellow-2 | yellow-4 yellow-5 | 16"},
        {"tutorial_page_11", "yellow-1 yellow-2 yellow-3 yellow-4 yellow-5 | Seri aç 69"},
        {"tutorial_page_12", "black-3 black-3 | Çift aç"},
        {"tutorial_page_13", "okey-blue-3 black-13 | black-13 | İşle"},
        {"tutorial_page_14", "okey-blue-3 blue-12 blue-13 | Seri aç 136"},
        {"tutorial_page_15", "blue-10 | "}};
    std::vector<Page> beforeLogin = first;
    // Before the login one more page comes first; the rest of the lesson is the same.
    beforeLogin.insert(beforeLogin.begin(), {"tutorial_page_0", ""});
    // On page 3 the three threes add 9 to the same kind of sets: 24 + 27 + 9 + 50 = 110.
    const std::vector<Page> risky{
        {"risky_tutorial_page_1", "red-8 red-9 red-11 red-12 | 20"},
        {"risky_tutorial_page_2", "times-black-3 times-blue-3 times-red-3"},
        {"risky_tutorial_page_3",
         "blue-8 black-8 yellow-8 | blue-9 black-9 yellow-9 | times-black-3 times-blue-3 times-red-3 | "
         "red-8 red-9 red-10 red-11 red-12 | Seri aç 110"},
        {"risky_tutorial_page_4", "blue-10 | "},
        {"risky_tutorial_page_5", "1.000 | x4"},
        {"risky_tutorial_page_6", "yellow-5 yellow-6 yellow-8 yellow-9 | 16"},
        {"risky_tutorial_page_7", "yellow-5 yellow-6 times-okey-yellow-3 yellow-8 yellow-9 | Seri aç 144"},
        {"risky_tutorial_page_8", "blue-1 blue-1 | Çift aç"},
        {"risky_tutorial_page_9", "black-13 | "},
        {"risky_tutorial_page_10", "yellow-5 yellow-6 times-okey-yellow-3 yellow-8 yellow-9 | 1.000 | x5"}};
    // On page 7 the okey counts as the tile it stands for: black 10 to 13 make 46, red 1 to 4 make
    // 10, the fives 20, the twos 8 and yellow 6 to 9 make 30, together 114.
    const std::vector<Page> tournament{
        {"tournament_tutorial_page_1", ""},
        {"tournament_tutorial_page_2", "yellow-6 yellow-7 yellow-8 yellow-9 | yellow-10"},
        {"tournament_tutorial_page_3", "Geri bırak | 61"},
        {"tournament_tutorial_page_4", "black-10 black-11 okey-red-12 | 20"},
        {"tournament_tutorial_page_5", "yellow-1 | "},
        {"tournament_tutorial_page_6", "red-1 red-2 red-4 | red-3"},
        {"tournament_tutorial_page_7",
         "black-10 black-11 okey-red-12 black-13 | red-1 red-2 red-3 red-4 | red-5 blue-5 black-5 yellow-5 | "
         "red-2 blue-2 black-2 yellow-2 | yellow-6 yellow-7 yellow-8 yellow-9 | Seri aç 114"},
        {"tournament_tutorial_page_8",
         "black-10 black-11 okey-red-12 black-13 | red-1 red-2 red-3 red-4 | red-5 blue-5 black-5 yellow-5 | "
         "red-2 blue-2 black-2 yellow-2 | yellow-6 yellow-7 yellow-8 yellow-9 | blue-3 | yellow-1"},
        {"tournament_tutorial_page_9",
         "black-10 black-11 black-12 black-13 | red-13 black-13 blue-13 | yellow-10 yellow-11 yellow-12 | "
         "red-6 red-7 red-8 red-9 | blue-6 blue-7 blue-8 | 30 100.000 +101"},
        {"tournament_tutorial_page_10", "13"},
        {"tournament_tutorial_page_11", "black-9 | İşle"},
        {"tournament_tutorial_page_12", "red-7 | "}};
    // One row for each way through a lesson. The first game stands here twice: before the login
    // its end offers just a way on, afterwards a choice between the menu and a game, of which the
    // game is taken here.
    const struct {
        LessonVisit visit;
        std::vector<Page> pages;
        const char* end;
        const char* buttons;
        const char* pressed;
        LessonEnd result;
    } lessons[]{{{LessonKind::FirstGame, true},
                 beforeLogin,
                 "tutorial_final_page_text",
                 "[Devam]",
                 "continue",
                 LessonEnd::Menu},
                {{LessonKind::FirstGame},
                 first,
                 "tutorial_final_page_text",
                 "[Ana menü] [Hemen oyna]",
                 "ui_tutorial_play",
                 LessonEnd::PlayOn},
                {{LessonKind::Risky}, risky, "risky_tutorial_final_page_text", "[Devam]", "continue", LessonEnd::Menu},
                {{LessonKind::Tournament},
                 tournament,
                 "tournament_tutorial_final_page_text",
                 "[Devam]",
                 "continue",
                 LessonEnd::Menu}};
    for (const auto& [visit, expected, text, buttons, pressed, result] : lessons) {
        SCOPED_TRACE(text);
        const char* const key = LessonVisit::KeyOf(visit.Lesson);
        const Task<LessonEnd> end = Begin(visit.Lesson, visit.IsBeforeLogin);
        PlayToTheEnd(false);
        QStringList told;
        for (const Page& page : expected)
            told += Localization::Localized(page.says) + " -> " + page.lit;
        EXPECT_EQ(pages, told);
        // The lesson counts as shown as soon as its end is reached, before a button is pressed.
        EXPECT_TRUE(application.client.prefs.GetBool(key));
        Play(3s); // until the stars have flown
        EXPECT_EQ(Read(*Find<LessonEndView>(Root()), Buttons::Read),
                  "evening-town " + Localization::Localized(text) + ' ' + buttons);
        QQuickItem* const button = ButtonWith(*Root(), Localization::Localized(pressed));
        ASSERT_TRUE(button);
        Finger(application.window).Tap(*button);
        Play(1s);
        // The result is there to be read only after a proper end, so this is asserted first.
        ASSERT_TRUE(end.HasEnded() && !end.IsCancelled());
        EXPECT_EQ(ResultOf(end), result);
        // The guide must be gone before the next row opens its own lesson in the same window.
        EXPECT_FALSE(pupil.Guide());
    }
    // All the lessons above ran without a connection to the game server; their games are played on
    // the client alone.
    EXPECT_FALSE(application.client.game.IsConnected()) << "no server has heard of it";
}

TEST_F(Lessons, TheFirstGameMayAlsoEndInTheMenu) {
    // Opens the closing popup by itself, which spares playing the whole lesson again for its
    // second button.
    const auto popup = Make<LessonEndPopup>(LessonKind::FirstGame, true);
    application.navigation.Open(popup);
    Play(1s);
    QQuickItem* const menu = ButtonWith(*Root(), Localization::Localized("ui_tutorial_menu"));
    ASSERT_TRUE(menu);
    Finger(application.window).Tap(*menu);
    ASSERT_TRUE(popup->Chosen().HasEnded());
    EXPECT_EQ(ResultOf(popup->Chosen()), LessonEnd::Menu);
}

// Compares no pages: it is enough that PlayToTheEnd reaches the end although the pupil keeps
// trying other things between the right moves.
TEST_F(Lessons, WaitForTheRightMoveWhateverElseIsTried) {
    for (const auto& [name, lesson] : {std::pair("first", LessonKind::FirstGame),
                                       {"risky", LessonKind::Risky},
                                       {"tournament", LessonKind::Tournament}}) {
        SCOPED_TRACE(name);
        Begin(lesson);
        PlayToTheEnd(true);
        // Both answers are given with no time played between them, as by two quick presses. The
        // lesson must bear the second one, and the next round must still be able to open.
        Find<LessonEndView>(Root())->closePressed();
        Q_EMIT Find<LessonEndView>(Root())->playPressed();
        Play(1s);
    }
}

TEST_F(Lessons, MayBeLeftAndDoNotComeAgainByThemselves) {
    const Task<LessonEnd> end = Begin(LessonKind::Risky);
    application.navigation.OnBack(); // does nothing, because this lesson is given for the first time
    Play(500ms);
    EXPECT_FALSE(Find<MessageView>(Root()));
    // Closing everything from outside is not the pupil's choice, so the lesson is not marked as
    // shown. Below, the pupil leaves by answering the question, and the first game is marked.
    application.navigation.CloseAll();
    EXPECT_FALSE(application.client.prefs.GetBool("RiskyTutorialShown"));

    const Task<LessonEnd> again = Begin(LessonKind::FirstGame);
    application.navigation.OnBack();
    Play(500ms);
    ASSERT_TRUE(Find<MessageView>(Root()));
    Find<MessageView>(Root())->answer(static_cast<int>(Answer::Other));
    Play(1s);
    EXPECT_TRUE(again.HasEnded());
    EXPECT_TRUE(application.client.prefs.GetBool("basicTutorialShown"));
}

TEST_F(Lessons, TheVeryFirstOneMayBeLeftOnceTheTermsAreAccepted) {
    const Task<LessonEnd> end = Begin(LessonKind::FirstGame, true);
    const QString first = Localization::Localized("tutorial_page_1");
    // Follows the opening page until the speech of page 1 appears. Up to then there must be no
    // cross at any step, because the terms come before the way out.
    for (int step = 0; step < 400 && pupil.Guide()->property("speech") != first; ++step) {
        EXPECT_FALSE(Cross());
        pupil.Follow();
        Play(500ms);
    }
    ASSERT_TRUE(Cross());
    Finger(application.window).Tap(*Cross());
    Play(500ms);
    QQuickItem* const leave = ButtonWith(*Root(), Localization::Localized("ui_tutorial_leave"));
    ASSERT_TRUE(leave);
    Finger(application.window).Tap(*leave);
    Play(1s);
    ASSERT_TRUE(end.HasEnded());
    // Left is told apart from Menu, although the lesson is remembered as shown in both cases.
    EXPECT_EQ(ResultOf(end), LessonEnd::Left);
    EXPECT_TRUE(application.client.prefs.GetBool("basicTutorialShown"));
}

TEST_F(Lessons, EndOnceWhenTheyAreLeftAtTheVeryEnd) {
    const Task<LessonEnd> end = Begin(LessonKind::FirstGame);
    const QString last = Localization::Localized("tutorial_page_15");
    // Stops at the last page with its move still unmade, so that the way out and the end of the
    // lesson can be made to meet.
    for (int step = 0; step < 400 && pupil.Guide()->property("speech") != last; ++step) {
        pupil.Follow();
        Play(500ms);
    }
    Play(500ms);
    const auto tiles = FindAll<TileView>(Root());
    EXPECT_TRUE(std::ranges::none_of(tiles, [](const TileView* tile) { return tile->Looks().isJoinable; }))
        << "the last tile must end the game, so it is not marked as fitting";
    pupil.Follow();
    // No time passes between the last move and the way back, so the question opens while the game
    // is coming to its end. In the 3 seconds that follow the end view would have had time to
    // appear, but it must wait behind the question.
    application.navigation.OnBack();
    Play(3s);
    EXPECT_FALSE(IsAtItsEnd()) << "the lesson waits for the answer";
    ASSERT_TRUE(Find<MessageView>(Root()));
    Find<MessageView>(Root())->answer(static_cast<int>(Answer::Other));
    // Looks after each frame for 60 * 16 = 960 ms. A single look at the end would miss an end view
    // that flashes up and goes away again.
    for (int i = 0; i < 60; ++i) {
        Play(16ms);
        EXPECT_FALSE(IsAtItsEnd());
    }
    EXPECT_TRUE(end.HasEnded() && !pupil.Guide());
}

TEST_F(Lessons, ComeOneAtATime) {
    // Opened without playing any time, so the second visit arrives before the first lesson has had
    // a frame to show itself.
    const Task<LessonEnd> first = Visits::Open(LessonVisit{LessonKind::Risky});
    const Task<LessonEnd> second = Begin(LessonKind::Risky); // a second quick press
    EXPECT_EQ(Count<LessonGuide>(Root()), 1);
    const Task<LessonEnd> third = Begin(LessonKind::Risky); // opened by the lobby itself
    EXPECT_EQ(Count<LessonGuide>(Root()), 1);
    application.navigation.CloseAll();
    // After everything is closed a new lesson must open again. A count of 1 also shows that the
    // old guide did not stay behind.
    Begin(LessonKind::Risky);
    EXPECT_EQ(Count<LessonGuide>(Root()), 1);
}
