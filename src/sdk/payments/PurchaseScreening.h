#pragma once

#include "sdk/payments/InAppPurchaseServiceBase.h"
#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/PurchaseReports.h"

class ServiceClientBase;

// Asks whether this player may buy, before the store is troubled. If nobody answers, the last answer of this device
// counts, as long as it is young enough.
class PurchaseScreening {
public:
    PurchaseScreening(const InAppPurchaseSettings& settings, InAppPurchaseServiceBase& service,
                      const ServiceClientBase& client, const PurchaseReports& reports);

    using Answer = InAppPurchaseServiceBase::Answer;

    Task<PurchaseFailure> Screen(Answer answer); // to `InitializePurchase`; without an error the player may buy

    QString ComputeUserHash() const; // null while nobody has logged in

private:
    Task<bool> IsRiskPurchaseRejected(Answer answer);
    static bool IsPrePurchaseRejected(const Answer& answer);
    bool ShouldBlockBasedOnScreenCache() const;
    void CacheScreenResult(const JsonObject& result) const;
    JsonObject ReadScreenCache() const;
    bool IsTooOld(const JsonValue& entry, bool otherwise) const;
    QString Player() const;

    const InAppPurchaseSettings& _settings;
    InAppPurchaseServiceBase& _service;
    const ServiceClientBase& _client;
    const PurchaseReports& _reports;

public:
    Lifetime lifetime;
};
