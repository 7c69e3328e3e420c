#pragma once

#include "engine/popups/HomeScreen.h"
#include "screens/doors/LessonVisit.h"
#include "screens/tutorial/Lesson.h"

// A lesson, from its first page to the screen that asks how to go on. It lies above the screen that has opened it.
class LessonController : public HomeScreen<TableView> {
public:
    LessonController(Client& client, LessonVisit visit) : _client(client), _visit(visit) {}

    PanelName Panel() const override;
    static std::vector<PanelRow> Rows();

    LessonEnd Result() const { return _end; }

private:
    void OnViewLoaded() override;
    void OnClosed() override;
    bool OnBack() override;

    std::unique_ptr<Lesson> MakeLesson(LessonGuide& guide) const;
    Task<void> Teach();
    Task<void> AskToLeave();
    void End(LessonEnd end);
    void OpenPage(const QString& name) const;

    Client& _client;
    LessonVisit _visit;
    LessonGuide* _guide = nullptr; // part of the view
    std::unique_ptr<Lesson> _lesson;
    LessonEnd _end = LessonEnd::Left;
    bool _isAskingToLeave = false;
};
