#pragma once

#include "screens/tutorial/Lesson.h"

// Teaches what tiles with the okey's number do to the stake.
class RiskyLesson : public Lesson {
public:
    RiskyLesson(Client& client, TableView& view, LessonGuide& guide, bool isFirstTime)
        : Lesson(client, view, guide, GameType::Risky, isFirstTime) {}

    Task<void> Teach() override;

private:
    Task<void> OpenThreeMultipliers();
    Task<void> WatchTheOthers();
    Task<void> DrawTheOkey();
    Task<void> Finish();
    Task<void> Raise(int32_t multiplier);
    void Report() const;
};
