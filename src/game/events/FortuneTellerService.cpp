#include "game/events/FortuneTellerService.h"

FortuneTellerService::FortuneTellerService(LoginEvents&, WebService&) {}
