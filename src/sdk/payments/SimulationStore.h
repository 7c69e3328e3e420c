#pragma once

#include "sdk/payments/InAppPurchaseServiceBase.h"
#include "sdk/payments/PurchaseReports.h"
#include "sdk/payments/StoreBase.h"

NAMED_ENUM(SimulatorPurchaseStatus, Success, Failed, Cancelled, PurchaseWarning, PurchasePendingApproval, Unknown)

// How a simulated purchase ends. After `Unknown` nothing is heard of it.
struct SimulatorPurchaseConfig {
    SimulatorPurchaseStatus Status = SimulatorPurchaseStatus::Success;
    bool DropMetadata = false;                                // as if somebody had bought it on another device
    std::optional<std::chrono::milliseconds> DelayDuration{}; // until the service confirms it, whatever the status
};

// Decides how a simulated purchase ends. Derive from it for another end than success.
class SimulatorStoreController {
public:
    SimulatorStoreController() = default;
    SimulatorStoreController(const SimulatorStoreController&) = delete;
    SimulatorStoreController& operator=(const SimulatorStoreController&) = delete;
    virtual ~SimulatorStoreController() = default;

    virtual Task<SimulatorPurchaseConfig> OnPurchase(PurchaseRequest /*request*/) {
        co_return SimulatorPurchaseConfig{};
    }
    // What was left open the last time, by the first product that is sold.
    virtual Task<SimulatorPurchaseConfig> OnUnconsumed(PurchaseRequest /*request*/) {
        co_return SimulatorPurchaseConfig{SimulatorPurchaseStatus::Unknown};
    }

    Lifetime lifetime;
};

// Sells without any store. Its prices come from the payments service, which also judges its purchases as it does those
// of real stores.
class SimulationStore : public StoreBase {
public:
    SimulationStore(InAppPurchaseServiceBase& service, const PurchaseReports& reports,
                    std::unique_ptr<SimulatorStoreController> controller)
        : _service(service),
          _reports(reports),
          _controller(std::move(controller)) {}

    bool IsThere() const override { return true; }
    Task<Result<>> Initialize() override { co_return Result<>::Success(); }
    void PostInitialize() override { _isUnconsumedOpen = true; }
    Task<Products> FetchStoreProducts(QStringList ids) override;
    void Purchase(const PurchaseRequest& request) override;
    Task<Result<>> FinishPurchase(PurchaseData /*purchase*/, PurchasableItem /*item*/) override {
        co_return Result<>::Success();
    }

private:
    Task<void> DoTransaction(Task<SimulatorPurchaseConfig> config, PurchaseRequest request);
    void Report(const QString& productId, const char* family, const QString& genus, const QString& requestId) const;

    InAppPurchaseServiceBase& _service;
    const PurchaseReports& _reports;
    const std::unique_ptr<SimulatorStoreController> _controller;
    bool _isUnconsumedOpen = false;
};
