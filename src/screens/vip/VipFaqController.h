#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "screens/vip/VipGrades.h"

class VipFaqView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* grades READ Grades CONSTANT)

public:
    QAbstractItemModel* Grades() { return &_grades; }
    void Show(const VipModel& model) { _grades.Set(VipGrades::ByPoints(model)); }

private:
    RecordList<VipGradeRow> _grades;
};

// All grades in a table: the points that they need, and their advantages.
class VipFaqController : public Popup<VipFaqView> {
public:
    explicit VipFaqController(VipModel model) : _model(std::move(model)) {}

    PanelName Panel() const override { return PanelName::VipFaqView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { view->Show(_model); }

    VipModel _model;
};
