#pragma once

#include "game/Client.h"
#include "game/foundation/DeepLink.h"
#include "sdk/core/Single.h"

// Links from the browser, from pushes and from reminders. The latest link waits until the player is in the menu and
// connected. Then it is used once, even if that fails.
class DeepLinker : public Single<DeepLinker> {
public:
    explicit DeepLinker(Client& client) : _client(client) {}

    void Receive(const QString& url, bool isGameRunning = true);
    Task<void> Check(); // call it whenever the menu appears, before the game offers anything there

    bool HasLink() const { return _link.has_value(); }
    bool LeadsAway() const { return _leadsAway; } // the link opens a screen: no offers until the next check in the menu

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
    bool _isWaiting = false; // for the curtain to open

public:
    Lifetime lifetime;
};
