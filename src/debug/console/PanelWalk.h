#pragma once

#include "engine/content/Texts.h"
#include "engine/panels/Panels.h"

// Leads through the game's panels with their sample data, one after another and in each language. Their buttons do
// nothing; only the cross of the rating popup leads on.
class PanelWalk {
public:
    PanelWalk(Panels& panels, Texts& texts);
    ~PanelWalk() { Close(); }

    void Step(int way); // 1 for the next panel, -1 for the one before, 0 to show the same again
    void StepLanguage(int way);
    void Close();

    bool IsOpen() const { return _view != nullptr; }
    QString Name() const { return _view ? NameOf(_stops.at(static_cast<size_t>(_place)).Name) : QString(); }
    QString Language() const;

private:
    struct Stop {
        PanelName Name;
        PanelRow Row; // of the panel that is shown; several names may share it
    };

    void ShowSample();
    void FollowLanguage();

    Panels& _panels;
    Texts& _texts;
    std::vector<Stop> _stops;
    int _place = 0;
    int _language = 0;
    std::shared_ptr<PanelView> _view;

public:
    Lifetime lifetime;
};
