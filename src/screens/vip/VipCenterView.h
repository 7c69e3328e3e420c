#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "screens/vip/VipGrades.h"

// The grades side by side, and the player's progress along them. It opens at the player's own grade.
class VipCenterView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* grades READ Grades CONSTANT)
    Q_PROPERTY(int own MEMBER _own NOTIFY changed) // index of the player's grade
    Q_PROPERTY(double progress MEMBER _progress NOTIFY changed)

public:
    QAbstractItemModel* Grades() { return &_grades; }
    void Show(const VipModel& model);

    // A share of the whole line, on which each grade has an equal part, with its mark in the middle.
    static double ProgressOf(const VipModel& model);

Q_SIGNALS:
    void changed();
    void questionsPressed();

private:
    RecordList<VipGradeRow> _grades;
    int _own = 0;
    double _progress = 0;
};
