#pragma once

#include "game/foundation/web/BonusRecords.h"
#include "game/player/LoginEvents.h"

class CurrentUser;
class ExperimentService;
class WebService;

NAMED_ENUM(PlacementType, TicketOfferwall, ChipOfferWall)

// How the way to the offers has ended.
NAMED_ENUM(OfferwallEnd, Dismissed, UserLevelInsufficient, ConnectionFailure, ContentFailedToShow)

// From where the player comes to the offers.
NAMED_ENUM(OfferwallOrigin, Store, Promo)

// The offers that pay chips or tickets: whether there are any, from which level on, and what has come in.
class TapjoyManager {
public:
    TapjoyManager(LoginEvents& login, WebService& web, const CurrentUser& user, const ExperimentService& experiments);

    const TapJoyIsOpenData& Status() const { return _status.is_open; }
    bool IsOfferwallAvailable(PlacementType placement) const;
    bool IsLevelSufficient() const;
    int32_t PromoMultiplier() const; // 1 without a promotion for this player
    int32_t PromoMultiplier(PlacementType placement) const;

    // Set where there is a window and a wall of offers.
    std::function<Task<OfferwallEnd>(PlacementType placement, std::function<void()> onShown)> showOfferwall;
    Task<OfferwallEnd> OpenOfferwall(PlacementType placement, OfferwallOrigin origin = OfferwallOrigin::Store);

    bool HasRewards() const;
    // What the service has paid; nothing if it has not, and then it waits for the next time.
    Task<std::optional<TapjoyRewardsResponse>> ClaimRewards();

    Event<> OnStatusUpdated;

    void SendOfferWallSeenEvent(PlacementType placement);
    void SendOfferWallClickEvent(PlacementType placement, const QString& family);
    // "seen", "click" or "close", of the popup that leads to the offers.
    void SendOfferwallPromoEvent(PlacementType placement, const QString& what);
    static void SendOfferWallOfferCompletedEvent(const QString& currency, int64_t amount);

private:
    Task<bool> InitializeTapjoyAsync();
    QString ClickId(OfferwallOrigin origin);
    void SendWallEvent(PlacementType placement, OfferwallOrigin origin, const QString& what);

    WebService& _web;
    const CurrentUser& _user;
    const ExperimentService& _experiments;
    TapJoyStatusResponse _status;
    std::map<OfferwallOrigin, QString> _clickIds; // each ties the events of one visit together

public:
    Lifetime lifetime;
};
