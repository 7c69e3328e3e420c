#pragma once

#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/PurchasableItem.h"
#include "sdk/payments/PurchaseReports.h"

// What can be bought before the store has answered: the items of the last run, or newer ones that came with the
// application, as its resource "IAP/GOOGLE_PLAY.json". A price that the store has told before stays.
CachedCatalog FirstCatalog(const InAppPurchaseSettings& settings, const PurchaseReports& reports);
