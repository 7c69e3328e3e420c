#pragma once

#include "engine/panels/Panels.h"
#include "sdk/core/Single.h"
#include "sdk/core/Timer.h"

#include <set>

// The turning star over a screen that waits. It stays as long as somebody holds a handle, and takes all presses:
//
//     const Undo loading = LoadingController::Instance().Show();
//     const auto answer = co_await …
class LoadingController : public Single<LoadingController> {
public:
    LoadingController(Panels& panels, Stage& stage) : _panels(panels), _stage(stage) {}

    // After this time it goes, even if somebody still holds a handle; 0 or less for never. The latest call counts.
    Undo Show(std::chrono::milliseconds longest = 20s) { return Show(longest, {Layer::UI, 50}); }
    Undo ShowOnTop() { return Show(20s, {Layer::Transition, 101}); }
    // Blocks presses without showing the star: the player has something else to look at.
    Undo Block(std::chrono::milliseconds longest) { return Hold(longest, {Layer::UI, 50}); }
    void Reset();
    bool IsActive() const { return !_handles.empty(); }

    Event<> OnLoadingTimeout;
    Event<> interrupted; // the player was called away: holders of handles need not go on

    static PanelRow Row();

private:
    Undo Show(std::chrono::milliseconds longest, PanelPlace place);
    Undo Hold(std::chrono::milliseconds longest, PanelPlace place);

    Panels& _panels;
    Stage& _stage;
    std::set<int> _handles;
    int _lastHandle = 0;
    bool _hasStar = false; // or is about to show it
    std::shared_ptr<PanelView> _panel;
    Undo _blocker;
    Timer _appearing;
    Timer _timeout;

public:
    Lifetime lifetime;
};
