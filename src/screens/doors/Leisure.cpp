#include "screens/doors/Leisure.h"

#include "engine/popups/LoadingController.h"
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
    return !isRiding && self->_occupations == 0 && !TableDoor::Instance().isPlayersTurn()
           && !LoadingController::Instance().IsActive() && !FadeTransition::Instance().IsActive()
           && !TileTransition::Instance().IsActive();
}

Task<void> Leisure::Comes() { return Instance()._client.web.UnlessLoggedOut(Instance().Wait()); }

// Whatever keeps the player busy moves on the screen, so looking now and then keeps no device awake.
Task<void> Leisure::Wait() {
    while (!IsFree())
        co_await Delay(untilNextLook);
}

Undo Leisure::Occupy() {
    ++Instance()._occupations;
    return Undo([] {
        if (Leisure* self = Find())
            --self->_occupations;
    });
}
