#pragma once

#include "screens/tutorial/Lesson.h"
#include "sdk/core/Undo.h"

// Teaches the special rule of tournaments: a tile taken from the left does not count for the opening.
class TournamentLesson : public Lesson {
public:
    TournamentLesson(Client& client, TableView& view, LessonGuide& guide, bool isFirstTime)
        : Lesson(client, view, guide, GameType::Tournament, isFirstTime) {}

    Task<void> Teach() override;

private:
    Task<void> TakeInVain();
    Task<void> DrawAndDiscard();
    Task<void> WatchTheOthers();
    Task<void> OpenWithATakenTile();
    Task<void> LoseTheOkey();
    Task<void> Finish();

    Undo _notice; // in the info bar
};
