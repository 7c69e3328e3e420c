#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusRecords.h"
#include "screens/doors/Campaigns.h"

NAMED_ENUM(AdType, None, Interstitial)

// Advertisements between games: only after classic games, not after each, and with a limit for each day.
class Interstitials {
public:
    explicit Interstitials(Client& client);

private:
    void Begin();
    bool MayOpen();
    bool IsDue();
    Task<Campaign::Flight> Show();
    Task<void> Refresh();
    void Preload() const;
    void KeepAway();

    Client& _client;
    std::optional<AdStatus> _status;
    int32_t _lastGameType = 0;
    int32_t _lastShownAt = 0; // number of games played that day when the last ad came
    int32_t _shownToday = 0;

public:
    Lifetime lifetime;
};
