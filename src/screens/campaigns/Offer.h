#pragma once

#include "game/Client.h"
#include "screens/campaigns/OfferKind.h"
#include "screens/hud/HudController.h"
#include "sdk/core/Timer.h"

class OfferPopup;

// An offer for the player who has logged in. It is bought at most once, and does not run out during the payment.
class Offer {
public:
    Offer(Client& client, const OfferKind& kind);

    void Begin(std::vector<ProductItem> products, std::optional<std::chrono::milliseconds> rest); // at each login
    void End() { Begin({}, {}); }
    void FollowPrices(); // the store may tell them after the service has told of the offer
    bool IsActive() const { return !_products.empty() && !IsBought() && !HasRunOut(); }
    bool IsBought() const { return _isSold || (kind.BoughtKey && WasBoughtBefore()); }
    const std::vector<ProductItem>& Products() const { return _products; }
    std::optional<Countdown> Time() const { return _end; }
    int64_t Extras() const { return _extras; }

    // Goes on even if the popup has closed; then the goods fly from here.
    Task<bool> Buy(ProductItem product);
    void OnPaidLate(const QString& productId);
    void Track(const char* deed, const ProductItem* product = nullptr) const;
    QString Title() const;
    QString Art() const;

    const OfferKind& kind;
    const Campaign& campaign;
    std::function<bool()> mayOpen = [] { return true; };
    std::function<bool()> isDue = [] { return true; }; // asked just before the popup opens
    std::function<void()> onBought = [] {};
    bool comesAgain = false; // more than once after a login
    std::optional<std::chrono::milliseconds> timeFromOpening;

private:
    Campaign Row();
    Task<Campaign::Flight> Show();
    void StartTime(std::chrono::milliseconds rest);
    void Remind(std::optional<std::chrono::milliseconds> rest) const;
    void RunOut();
    bool HasRunOut() const { return _end && _end->Rest() == std::chrono::milliseconds(0) && !_isPaying; }
    bool WasBoughtBefore() const;
    bool IsPaymentOpen() const;
    void EndSale();
    bool IsDay() const;
    std::vector<BalanceChange> Gains() const;

    Client& _client;
    std::vector<ProductItem> _products;
    std::optional<Countdown> _end;
    Timer _time;
    std::weak_ptr<OfferPopup> _popup;
    bool _isSold = false;
    std::optional<ProductItem> _bought;
    int64_t _extras = 0; // gifts that came with the purchase
    bool _wasOpened = false;
    bool _isPaying = false;

public:
    Lifetime lifetime;
};
