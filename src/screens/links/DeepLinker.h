#pragma once

#include "game/Client.h"
#include "game/foundation/DeepLink.h"
#include "sdk/core/Single.h"

// Links from the browser, from pushes and from reminders. The latest one waits until the player is in the menu and
// connected. Then it is gone, whatever comes of it.
class DeepLinker : public Single<DeepLinker> {
public:
    explicit DeepLinker(Client& client) : _client(client) {}

    void Receive(const QString& url, bool isGameRunning = true);
    Task<void> Check(); // whenever the menu comes to sight, before the game offers anything there

    bool HasLink() const { return _link.has_value(); }
    bool LeadsAway() const { return _leadsAway; } // to a screen; until the next check in the menu nothing is offered

private:
    struct Result {
        bool Success = false;
        int64_t Chips = 0;
        QString Message;     // for the player
        QString Description; // for the log
        DeepLinkType Type = DeepLinkType::None;
    };

    Task<Result> Consume(DeepLink link);
    Task<Result> CollectGift(DeepLink link);
    Task<Result> UsePartnerCode(DeepLink link);
    static Result Assess(const struct PromoValidatorResponse& answer);
    Task<void> Celebrate(Result result);

    Client& _client;
    std::optional<DeepLink> _link;
    bool _hasComeInSession = false;
    bool _leadsAway = false;
    bool _isWaiting = false; // for the curtain

public:
    Lifetime lifetime;
};
