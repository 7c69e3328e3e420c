#include "game/foundation/BuildInfo.h"

QString BuildInfo::Version() { return OKEY_VERSION; }

QString BuildInfo::BuildNumber() { return OKEY_BUILD_NUMBER; }
