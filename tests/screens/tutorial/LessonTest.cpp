#include "app/Application.h"
#include "screens/doors/LessonVisit.h"
#include "screens/table/felt/TileView.h"
#include "screens/tutorial/LessonController.h"
#include "screens/tutorial/LessonEndPopup.h"
#include "support/Frames.h"
#include "window/Pictures.h"
#include "window/Pupil.h"

#include <gtest/gtest.h>

namespace {

class Lessons : public testing::Test {
protected:
    Task<LessonEnd> Begin(LessonKind lesson, bool isBeforeLogin = false) {
        const Task<LessonEnd> end = Visits::Open(LessonVisit{lesson, isBeforeLogin});
        Play(500ms);
        return end;
    }

    QQuickItem* Root() { return application.window.contentItem(); }
    bool IsAtItsEnd() { return Find<LessonEndView>(Root()) != nullptr; }

    void PlayToTheEnd(bool isRestless) {
        for (int step = 0; step < 400 && !IsAtItsEnd(); ++step) {
            for (int i = 0; i < 4 && isRestless && !IsAtItsEnd(); ++i) {
                pupil.BeRestless();
                Play(100ms);
            }
            if (!IsAtItsEnd())
                pupil.Follow();
            if (!isRestless) // the window changes its shape: light and hand must follow the table
                application.window.resize(640, step % 2 == 0 ? 480 : 360);
            Play(500ms);
        }
        ASSERT_TRUE(IsAtItsEnd()) << pupil.Guide()->property("speech").toString().toStdString();
    }

    Application application{ApplicationSettings()};
    Pupil pupil{Small(application.window)};
};

} // namespace

TEST_F(Lessons, LeadFromTheFirstPageToTheLast) {
    for (const auto& [name, lesson] : {std::pair("first", LessonKind::FirstGame),
                                       {"risky", LessonKind::Risky},
                                       {"tournament", LessonKind::Tournament}}) {
        SCOPED_TRACE(name);
        const char* const key = LessonVisit::KeyOf(lesson);
        const Task<LessonEnd> end = Begin(lesson);
        PlayToTheEnd(false);
        EXPECT_TRUE(application.client.prefs.GetBool(key));
        Play(500ms);
        Q_EMIT Find<LessonEndView>(Root())->playPressed();
        Play(1s);
        EXPECT_TRUE(end.HasEnded() && !end.IsCancelled());
        EXPECT_FALSE(pupil.Guide());
    }
    EXPECT_FALSE(application.client.game.IsConnected()) << "no server has heard of it";
}

TEST_F(Lessons, WaitForTheRightMoveWhateverElseIsTried) {
    for (const auto& [name, lesson] : {std::pair("first", LessonKind::FirstGame),
                                       {"risky", LessonKind::Risky},
                                       {"tournament", LessonKind::Tournament}}) {
        SCOPED_TRACE(name);
        Begin(lesson);
        PlayToTheEnd(true);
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

TEST_F(Lessons, EndOnceWhenTheyAreLeftAtTheVeryEnd) {
    const Task<LessonEnd> end = Begin(LessonKind::FirstGame);
    const QString last = Localization::Localized("tutorial_page_15");
    for (int step = 0; step < 400 && pupil.Guide()->property("speech") != last; ++step) {
        pupil.Follow();
        Play(500ms);
    }
    Play(500ms);
    const auto tiles = FindAll<TileView>(Root());
    EXPECT_TRUE(std::ranges::none_of(tiles, [](const TileView* tile) { return tile->Looks().isJoinable; }))
        << "the last tile must end the game, so it is not marked as fitting";
    pupil.Follow();
    application.navigation.OnBack();
    Play(3s);
    EXPECT_FALSE(IsAtItsEnd()) << "the lesson waits for the answer";
    ASSERT_TRUE(Find<MessageView>(Root()));
    Find<MessageView>(Root())->answer(static_cast<int>(Answer::Other));
    for (int i = 0; i < 60; ++i) {
        Play(16ms);
        EXPECT_FALSE(IsAtItsEnd());
    }
    EXPECT_TRUE(end.HasEnded() && !pupil.Guide());
}

TEST_F(Lessons, ComeOneAtATime) {
    const Task<LessonEnd> first = Visits::Open(LessonVisit{LessonKind::Risky});
    const Task<LessonEnd> second = Begin(LessonKind::Risky); // a second quick press
    EXPECT_EQ(Count<LessonGuide>(Root()), 1);
    const Task<LessonEnd> third = Begin(LessonKind::Risky); // opened by the lobby itself
    EXPECT_EQ(Count<LessonGuide>(Root()), 1);
    application.navigation.CloseAll();
    Begin(LessonKind::Risky);
    EXPECT_EQ(Count<LessonGuide>(Root()), 1);
}
