#include "screens/doors/Leisure.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/Reconnection.h"
#include "engine/popups/Transition.h"
#include "game/events/ExpressEventService.h"
#include "game/foundation/web/WebService.h"
#include "screens/doors/TableDoor.h"

namespace {

constexpr auto untilNextLook = 50ms;

} // namespace

bool Leisure::IsFree() {
    const Leisure* self = Find();
    if (!self)
        return true;
    const bool isRiding = self->_client.express.HasStake() && Navigation::Instance().Shows(PanelName::ExpressEventView);
    const bool isReading = Navigation::Instance().Shows(PanelName::BasicPopupPanel);
    return !isRiding && !isReading && self->_occupations == 0 && !TableDoor::Instance().isPlayersTurn()
           && !LoadingController::Instance().IsActive() && !FadeTransition::Instance().IsActive()
           && !TileTransition::Instance().IsActive() && !Reconnection::Instance().IsUnderWay();
}

Task<void> Leisure::Comes() { return Instance()._client.web.UnlessLoggedOut(Instance().Wait()); }

// Whatever keeps the player busy moves on the screen or is soon read, so looking now and then keeps no device awake.
Task<void> Leisure::Wait() {
    while (!IsFree())
        co_await Delay(untilNextLook);
}

Task<void> Leisure::Comes(const Place& place) {
    return _client.web.UnlessLoggedOut(WaitAfter(place.isFirst.GetTask()));
}

Task<void> Leisure::WaitAfter(Task<void> others) {
    co_await others;
    co_await Wait();
}

// Whoever has asked for it may be gone before the player has read it. False if it has made way for the player's turn.
Task<bool> Leisure::Present([[maybe_unused]] std::unique_ptr<Place> place, Controller* screen,
                            std::shared_ptr<Controller> popup) {
    bool isRead = true;
    const Lifetime shown;
    ends.Subscribe(shown, [&isRead, popup] {
        if (popup->IsClosing())
            return; // the player has answered
        isRead = false;
        popup->Close();
    });
    if (screen)
        screen->OpenAsSub(popup);
    co_await Navigation::Instance().Open(popup);
    co_return isRead;
}

Leisure::Place::Place() {
    auto& queue = Instance()._queue;
    queue.push_back(this);
    if (queue.size() == 1)
        isFirst.Set();
}

// The next popup never opens inside the call that ends this one.
Leisure::Place::~Place() {
    Leisure* leisure = Find();
    if (!leisure)
        return;
    leisure->_queue.remove(this);
    leisure->_next.Start(1ms, [leisure] {
        if (!leisure->_queue.empty())
            leisure->_queue.front()->isFirst.Set();
    });
}

Undo Leisure::Occupy() {
    ++Instance()._occupations;
    return Undo([] {
        if (Leisure* self = Find())
            --self->_occupations;
    });
}
