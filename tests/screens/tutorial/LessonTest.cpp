#include "app/Application.h"
#include "screens/doors/LessonVisit.h"
#include "screens/tutorial/LessonController.h"
#include "screens/tutorial/LessonEndPopup.h"
#include "support/Frames.h"
#include "window/Finger.h"
#include "window/Items.h"

#include <QDir>

#include <gtest/gtest.h>

#include <random>

namespace {

// A pupil who does what the hostess's hand shows him, and on the way whatever else comes to his mind.
class Lessons : public testing::Test {
protected:
    Task<LessonEnd> Begin(LessonKind lesson, bool isBeforeLogin = false) {
        const Task<LessonEnd> end = Visits::Open(LessonVisit{lesson, isBeforeLogin});
        Play(500ms);
        return end;
    }

    QQuickItem* Root() { return application.window.contentItem(); }
    LessonGuide* Guide() { return Find<LessonGuide>(Root()); }
    QPointF OnWindow(const QVariant& point) {
        const QQuickItem* guide = Guide();
        return guide->mapToScene(point.toPointF());
    }

    // The next step of the lesson, if it asks for one.
    void Follow() {
        const QString answer = Guide()->property("answer").toString();
        const QVariantList hand = Guide()->property("hand").toList();
        if (!answer.isEmpty()) {
            finger.Draw();
            finger.Tap(*ButtonWith(*Root(), answer));
        } else if (!hand.isEmpty()) {
            finger.Press(OnWindow(hand.front()));
            if (hand.size() == 2) {
                finger.Move((OnWindow(hand.front()) + OnWindow(hand.back())) / 2);
                finger.Move(OnWindow(hand.back()));
            }
            finger.Release();
        }
    }

    void BeRestless() {
        std::uniform_int_distribution x(0, 1279);
        std::uniform_int_distribution y(80, 719); // the cross would end it
        finger.Press(QPointF(x(random), y(random)));
        finger.Move(QPointF(x(random), y(random)));
        finger.Release();
    }

    bool IsAtItsEnd() { return Find<LessonEndView>(Root()) != nullptr; }

    // A picture of each page lies beside the tests' program.
    void PlayToTheEnd(const char* name, bool isRestless) {
        const QDir folder(QCoreApplication::applicationDirPath() + "/journey");
        folder.mkpath(".");
        QString page;
        int pages = 0;
        for (int step = 0; step < 400 && !IsAtItsEnd(); ++step) {
            const QString speech = Guide()->property("speech").toString();
            if (!isRestless && Guide()->property("isSpeaking").toBool() && std::exchange(page, speech) != speech) {
                Play(300ms);
                application.window.grabWindow().save(
                    folder.filePath(QString("lesson-%1-%2.png").arg(name).arg(++pages)));
            }
            for (int i = 0; i < 4 && isRestless && !IsAtItsEnd(); ++i) {
                BeRestless();
                Play(100ms);
            }
            if (!IsAtItsEnd())
                Follow();
            Play(500ms);
        }
        ASSERT_TRUE(IsAtItsEnd()) << page.toStdString();
    }

    Application application{ApplicationSettings()};
    Finger finger{application.window};
    std::minstd_rand random{7};
};

} // namespace

TEST_F(Lessons, LeadFromTheFirstPageToTheLast) {
    for (const auto& [name, lesson] : {std::pair("first", LessonKind::FirstGame),
                                       {"risky", LessonKind::Risky},
                                       {"tournament", LessonKind::Tournament}}) {
        SCOPED_TRACE(name);
        const char* const key = LessonVisit::KeyOf(lesson);
        const Task<LessonEnd> end = Begin(lesson);
        PlayToTheEnd(name, false);
        EXPECT_TRUE(application.client.prefs.GetBool(key));
        Play(500ms);
        Q_EMIT Find<LessonEndView>(Root())->playPressed();
        Play(1s);
        EXPECT_TRUE(end.HasEnded() && !end.IsCancelled());
        EXPECT_FALSE(Guide());
    }
    EXPECT_FALSE(application.client.game.IsConnected()) << "no server has heard of it";
}

TEST_F(Lessons, WaitForTheRightMoveWhateverElseIsTried) {
    for (const auto& [name, lesson] : {std::pair("first", LessonKind::FirstGame),
                                       {"risky", LessonKind::Risky},
                                       {"tournament", LessonKind::Tournament}}) {
        SCOPED_TRACE(name);
        Begin(lesson);
        PlayToTheEnd(name, true);
        Find<LessonEndView>(Root())->closePressed();
        Q_EMIT Find<LessonEndView>(Root())->playPressed();
        Play(1s);
    }
}

TEST_F(Lessons, MayBeLeftAndDoNotComeAgainByThemselves) {
    const Task<LessonEnd> end = Begin(LessonKind::Risky);
    application.navigation.OnBack(); // not yet: he sees it for the first time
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
