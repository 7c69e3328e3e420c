#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusRecords.h"
#include "sdk/core/Countdown.h"

NAMED_ENUM(VideoStatus, Available, AvailableInFutureDate, NotAllowed, CcpaProhibited)

// What the menu's button for videos says. It is hidden without a reward.
struct VideoOffer {
    QString Reward;
    QString Action;
    bool IsTicket = false;
};

// The two videos of the menu: one brings chips or tickets, as the web service decides, the other a free game.
class MenuVideos {
public:
    explicit MenuVideos(Client& client);

    VideoOffer Offer() const;
    VideoStatus Status() const;
    Task<void> Watch();
    void OnMenuSeen(); // asks the service again if it has not answered yet

    Event<> changed;

private:
    Task<void> Fetch();
    Task<void> Collect();
    void Set(const RewardedVideoStatusResponse& status);
    void Explain() const;
    Task<void> PlayGift();

    Client& _client;
    std::optional<RewardedVideoStatusResponse> _status;
    Countdown _next{0s};    // until the player may watch again
    bool _isUnpaid = false; // the player has watched, but the service has not answered yet
    bool _isBusy = false;

public:
    Lifetime lifetime;
};
