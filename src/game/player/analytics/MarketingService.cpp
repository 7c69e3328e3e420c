#include "game/player/analytics/MarketingService.h"

MarketingService::MarketingService(LoginEvents&, WebService&, const CurrentUser&, Prefs&) {}
