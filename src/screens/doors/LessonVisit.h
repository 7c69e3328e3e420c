#pragma once

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(LessonKind, FirstGame, Risky, Tournament)

// How a lesson has ended: he has left it, he wants to see the menu, or to play at once.
NAMED_ENUM(LessonEnd, Left, Menu, PlayOn)

// The hostess plays a game with the player, at a table without a server.
struct LessonVisit {
    using Result = LessonEnd;
    LessonKind Lesson{};
    bool IsBeforeLogin = false; // the very first one, which begins with the terms

    // In the preferences, once he has seen it.
    static const char* KeyOf(LessonKind lesson) {
        return lesson == LessonKind::Risky        ? "RiskyTutorialShown"
               : lesson == LessonKind::Tournament ? "TournamentTutorialShown"
                                                  : "basicTutorialShown";
    }
};
