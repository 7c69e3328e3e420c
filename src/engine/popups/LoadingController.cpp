#include "engine/popups/LoadingController.h"

#include "game/foundation/Logger.h"
#include "sdk/core/Retire.h"

namespace {

constexpr auto unnoticedTime = 150ms; // a shorter wait needs no star
constexpr double belowPopups = 99;    // so that popups can be answered while something is loading

} // namespace

PanelRow LoadingController::Row() {
    return {PanelName::LoadingView,
            QUrl("qrc:/qt/qml/Okey/Engine/popups/LoadingPanel.qml"),
            {Layer::UI, 50},
            [](PanelView&) {}};
}

Undo LoadingController::Show(std::chrono::milliseconds longest, PanelPlace place) {
    if (!std::exchange(_hasStar, true))
        _appearing.Start(unnoticedTime, [this, place] { _panel = _panels.Create(PanelName::LoadingView, place); });
    return Hold(longest, place);
}

Undo LoadingController::Hold(std::chrono::milliseconds longest, PanelPlace place) {
    const int handle = ++_lastHandle;
    if (_handles.empty() || place.layer == Layer::Transition)
        _blocker = _stage.Block(Layer::Transition, std::max(place.order, belowPopups));
    _handles.insert(handle);
    if (longest <= 0ms)
        _timeout.Cancel();
    else
        _timeout.Start(longest, [this, longest] {
            Logger::Info(QString("[LoadingController] Timeout after %1 seconds").arg(longest / 1s));
            Reset();
            OnLoadingTimeout.Raise();
        });
    return Undo([handle, tie = std::make_shared<Lifetime::Tie>(lifetime, [] {}), this] {
        if (!tie->HasEnded() && _handles.erase(handle) && _handles.empty())
            Reset();
    });
}

void LoadingController::Reset() {
    const bool wasHeld = !std::exchange(_handles, {}).empty();
    _hasStar = false;
    _timeout.Cancel();
    _appearing.Cancel();
    _blocker = {};
    if (auto panel = std::exchange(_panel, nullptr))
        Retire(std::move(panel));
    if (wasHeld)
        interrupted.Raise();
}
