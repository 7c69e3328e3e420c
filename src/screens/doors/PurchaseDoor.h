#pragma once

#include "game/Client.h"
#include "game/foundation/Error.h"
#include "game/player/analytics/AnalyticsEvent.h"
#include "game/store/BillingResult.h"
#include "sdk/core/Event.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

// How a purchase has ended. Without an error the player has got the goods; the player has already read about an error.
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
// There is one purchase at a time, under the turning star. It goes on even if its caller is deleted. At a table the
// other players must not wait: there the star goes when the platform's payment sheet comes.
class PurchaseDoor : public Single<PurchaseDoor> {
public:
    explicit PurchaseDoor(Client& client);

    // With an event the purchase is reported, completed by what was bought.
    Task<PurchaseEnd> Buy(ProductItem product, std::optional<AnalyticsEvent> event = {}, bool isAtTable = false);
    bool IsBuying() const { return _isBuying; }
    Task<void> WaitForEnd();  // of a purchase that another screen has begun
    Event<> vipPointsChanged; // and only the service knows how many there are now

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
