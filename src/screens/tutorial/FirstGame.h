#pragma once

#include "screens/tutorial/Lesson.h"
#include "sdk/core/Undo.h"

// How okey is played: drawing, opening, discarding and what it costs, pairs, the okey, and how to finish.
class FirstGame : public Lesson {
public:
    FirstGame(Client& client, TableView& view, LessonGuide& guide, bool isBeforeLogin)
        : Lesson(client, view, guide, GameType::Basic, isBeforeLogin) {}

    Task<void> Teach() override;

private:
    Task<void> AcceptTerms();
    Task<void> TakeAndGiveBack();
    Task<void> ReachTheLimit();
    Task<void> OpenAndDiscard();
    Task<void> WatchTheOthers();
    Task<void> OpenMore();
    Task<void> WinTheOkey();

    Undo _notice; // in the info bar
};
