#pragma once

#include "game/foundation/web/StoreRecords.h"

// What the game sells as long as its web service has never answered.
FetchProductsResponse PackagedProducts();
