#pragma once

#include "sdk/payments/InAppPurchaseServiceBase.h"
#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/PurchaseReports.h"
#include "sdk/payments/StoreBase.h"
#include "sdk/platform/bridge/NativeObjects.h"

class PluginCallbackBridge;

// The store that the settings name. In place of one that this game cannot reach there is the simulated one.
std::unique_ptr<StoreBase> CreateStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                                       const NativeObjects& objects, InAppPurchaseServiceBase& service,
                                       const PurchaseReports& reports);
