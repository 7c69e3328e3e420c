#pragma once

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(LogLevel, Trace, Debug, Info, Warn, Error)
