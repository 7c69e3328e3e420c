#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusRecords.h"

#include <QDateTime>

NAMED_ENUM(VideoStatus, Available, AvailableInFutureDate, NotAllowed, CcpaProhibited)

// What the button of the menu says. Without a reward there is none.
struct VideoOffer {
    QString Reward;
    QString Action;
    bool IsTicket = false;
};

// The two videos of the menu: one brings chips or tickets, as the web service decides, the other a game as a gift.
class MenuVideos {
public:
    explicit MenuVideos(Client& client);

    VideoOffer Offer() const;
    VideoStatus Status() const;
    Task<void> Watch();
    void OnMenuSeen(); // asks again if nobody has answered

    Event<> changed;

private:
    Task<void> Fetch();
    Task<void> Collect();
    void Set(const RewardedVideoStatusResponse& status);
    void Explain() const;
    Task<void> PlayGift();

    Client& _client;
    std::optional<RewardedVideoStatusResponse> _status;
    QDateTime _next;         // when he may watch again
    bool _isUnpaid = false;  // he has watched, and the service has not said anything yet
    bool _isGameDue = false; // he has watched, and sat at no table yet
    bool _isBusy = false;
    int _player = 0;

public:
    Lifetime lifetime;
};
