#pragma once

#include "game/player/VipService.h"
#include "sdk/core/Record.h"

#include <QStringList>

// The data of a grade for the VIP screens.
struct VipGradeRow {
    int32_t Number = 1;
    QString Crown; // name of its picture
    QString Title;
    QString Status;        // the player's own, passed, or the points that it needs
    QString StatusInFront; // the same in more words
    QStringList Advantages;
    bool HasSupport = false;
    bool IsOwn = false;
    bool IsLocked = false;

    FIELDS(Number, Crown, Title, Status, StatusInFront, Advantages, HasSupport, IsOwn, IsLocked)
};

struct VipGrades {
    static std::vector<VipGradeRow> Of(const VipModel& model);       // empty if the model is not valid
    static std::vector<VipGradeRow> ByPoints(const VipModel& model); // `IsOwn` goes by the player's points
    static VipModel Sample();
};
