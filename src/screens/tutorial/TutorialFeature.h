#pragma once

#include "screens/tutorial/LessonController.h"
#include "screens/tutorial/LessonEndPopup.h"

// Lessons that the hostess gives at a table.
class TutorialFeature {
public:
    explicit TutorialFeature(Client& client) {
        Visits::Answer<LessonVisit>([this, &client](const LessonVisit& visit) {
            auto lesson = _lesson.lock();
            if (!lesson || !lesson->IsActive() || lesson->IsClosing()) // a second press must not open a second lesson
                _lesson = lesson = Make<LessonController>(client, visit);
            return lesson;
        });
    }

    static std::vector<PanelRow> Panels() {
        auto rows = LessonController::Rows();
        rows.push_back(LessonEndPopup::Row());
        return rows;
    }

private:
    std::weak_ptr<LessonController> _lesson; // the last one
};
