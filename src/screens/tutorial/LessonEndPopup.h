#pragma once

#include "engine/navigation/Controller.h"
#include "screens/doors/LessonVisit.h"

class LessonEndView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER _text NOTIFY changed)
    Q_PROPERTY(bool mayPlayOn MEMBER _mayPlayOn NOTIFY changed) // there are two buttons: play at once, or see the menu

public:
    void Show(const QString& text, bool mayPlayOn);

Q_SIGNALS:
    void playPressed();
    void menuPressed();
    void changed();

private:
    QString _text;
    bool _mayPlayOn = false;
};

// After the last page of a lesson the player chooses how to go on.
class LessonEndPopup : public ControllerOf<LessonEndView> {
public:
    LessonEndPopup(LessonKind lesson, bool mayPlayOn) : _lesson(lesson), _mayPlayOn(mayPlayOn) {}

    PanelName Panel() const override { return PanelName::TutorialEndView; }
    static PanelRow Row();

    Task<LessonEnd> Chosen() const { return _chosen.GetTask(); }

private:
    void OnViewLoaded() override;
    bool OnBack() override;

    LessonKind _lesson;
    bool _mayPlayOn;
    TaskSource<LessonEnd> _chosen;
};
