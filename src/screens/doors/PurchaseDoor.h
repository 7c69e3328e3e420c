#pragma once

#include "game/Client.h"
#include "game/foundation/Error.h"
#include "game/player/analytics/AnalyticsEvent.h"
#include "game/store/BillingResult.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

// How buying has ended. Without an error he has what he paid for; what went wrong was explained to him already.
struct PurchaseEnd {
    std::optional<Error> Error;
    BillingResult Result;

    bool IsBought() const { return !Error; }
    bool IsCancelled() const { return Error && Error->Type == ErrorType::PurchaseCancelled; }
};

// The one way to buy a product, for the store, the wheels and the offers:
//
//     const PurchaseEnd end = co_await PurchaseDoor::Instance().Buy(product, event);
//     if (end.IsBought())
//         co_await hud.PlayCurrencyChangeAnimation(…);
//
// There is one purchase at a time, under the turning star. It goes on when whoever asked has gone. At a table the
// others do not wait for the service: there the star goes when the platform's sheet comes.
class PurchaseDoor : public Single<PurchaseDoor> {
public:
    explicit PurchaseDoor(Client& client);

    // With an event the purchase is reported, completed by what was bought.
    Task<PurchaseEnd> Buy(ProductItem product, std::optional<AnalyticsEvent> event = {}, bool isAtTable = false);
    bool IsBuying() const { return _isBuying; }
    Task<void> WaitForEnd(); // of a payment that another screen has begun

private:
    Task<std::optional<Error>> CheckFraud(ProductItem product);
    Task<PurchaseEnd> Pay(ProductItem product);
    void CountTickets(const BillingResult& bought) const;
    void Refresh() const;
    void Report(const ProductItem& product, AnalyticsEvent event) const;
    Task<void> Explain(PurchaseEnd end);

    Client& _client;
    bool _isBuying = false;

public:
    Lifetime lifetime;
};
