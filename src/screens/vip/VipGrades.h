#pragma once

#include "game/player/VipService.h"
#include "sdk/core/Record.h"

#include <QStringList>

// A grade as the VIP screens show it.
struct VipGradeRow {
    int32_t Number = 1;
    QString Crown; // its picture
    QString Title;
    QString Status;        // where the player stands to it
    QString StatusInFront; // the same with more words
    QStringList Advantages;
    bool HasSupport = false;
    bool IsOwn = false;
    bool IsLocked = false;

    FIELDS(Number, Crown, Title, Status, StatusInFront, Advantages, HasSupport, IsOwn, IsLocked)
};

struct VipGrades {
    static std::vector<VipGradeRow> Of(const VipModel& model);       // none of a model that is not valid
    static std::vector<VipGradeRow> ByPoints(const VipModel& model); // for the questions: lit by the player's points
    static VipModel Sample();
};
