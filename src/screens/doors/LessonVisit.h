#pragma once

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(LessonKind, FirstGame, Risky, Tournament)

// What the player wants after a lesson: it was left, or the player wants to see the menu, or to play at once.
NAMED_ENUM(LessonEnd, Left, Menu, PlayOn)

// The hostess plays a game with the player, at a table without a server.
struct LessonVisit {
    using Result = LessonEnd;
    static constexpr bool NeedsData = true;
    LessonKind Lesson{};
    bool IsBeforeLogin = false; // the very first lesson, which begins with the terms

    // The preference that tells whether the player has seen the lesson.
    static const char* KeyOf(LessonKind lesson) {
        return lesson == LessonKind::Risky        ? "RiskyTutorialShown"
               : lesson == LessonKind::Tournament ? "TournamentTutorialShown"
                                                  : "basicTutorialShown";
    }
};
