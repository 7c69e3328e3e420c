#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "screens/vip/VipGrades.h"

// The grades side by side, and how far the player has come on the way along them. It opens on his own.
class VipCenterView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* grades READ Grades CONSTANT)
    Q_PROPERTY(int own MEMBER _own NOTIFY changed) // from 0
    Q_PROPERTY(double progress MEMBER _progress NOTIFY changed)

public:
    QAbstractItemModel* Grades() { return &_grades; }
    void Show(const VipModel& model);

    // Each grade has an equal share of the way, with its mark in the middle of it.
    static double ProgressOf(const VipModel& model);

Q_SIGNALS:
    void changed();
    void questionsPressed();

private:
    RecordList<VipGradeRow> _grades;
    int _own = 0;
    double _progress = 0;
};
