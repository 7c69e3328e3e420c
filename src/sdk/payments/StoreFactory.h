#pragma once

#include "sdk/payments/InAppPurchaseServiceBase.h"
#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/PurchaseReports.h"
#include "sdk/payments/StoreBase.h"
#include "sdk/platform/bridge/NativeObjects.h"

class PluginCallbackBridge;

// The store that the settings name, or the simulated one if this game cannot reach it.
std::unique_ptr<StoreBase> CreateStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                                       const NativeObjects& objects, InAppPurchaseServiceBase& service,
                                       const PurchaseReports& reports);
