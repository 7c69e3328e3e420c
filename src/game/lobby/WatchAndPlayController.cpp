#include "game/lobby/WatchAndPlayController.h"

WatchAndPlayController::WatchAndPlayController(const CurrentUser&) {}
