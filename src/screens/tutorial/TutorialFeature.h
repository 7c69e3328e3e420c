#pragma once

#include "screens/tutorial/LessonController.h"
#include "screens/tutorial/LessonEndPopup.h"

// Lessons that the hostess gives at a table.
class TutorialFeature {
public:
    explicit TutorialFeature(Client& client) {
        Visits::Answer<LessonVisit>(
            [&client](const LessonVisit& visit) { return Make<LessonController>(client, visit); });
    }

    static std::vector<PanelRow> Panels() {
        auto rows = LessonController::Rows();
        rows.push_back(LessonEndPopup::Row());
        return rows;
    }
};
