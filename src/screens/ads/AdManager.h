#pragma once

#include "game/Client.h"
#include "screens/ads/AdSlot.h"
#include "screens/ads/Offerwall.h"
#include "sdk/core/Single.h"
#include "sdk/core/Undo.h"

#include <list>

// The game's ads: keeps them loaded, and shows them all in one place. Whatever an ad does, the player gets the game
// back with its sound, and whoever asked for the ad gets exactly one answer.
class AdManager : public Single<AdManager> {
public:
    AdManager(Client& client, const std::shared_ptr<AdsPlatform>& platform);
    ~AdManager();

    // Until the handle ends, the game loads and shows no ads, and its holder may use the slots.
    Undo Rest();
    Task<RewardedAdResult> TestShowInterstitial(); // for testers: also when no ad is due

    MoskManager ads;

private:
    void ListenToNetwork();
    void ListenToPlayer();
    void OpenDoor(); // fills `VideoDoor`
    void StartFor(const AdsPlayer& player);
    void OnInitialized();
    void OnRevenue(const AdImpressionDetails& impression, const AdRevenueDetails& revenue);
    AdSlot* Ready(AdKind kind);
    void Load(AdKind kind);
    bool IsForbidden() const;
    Task<RewardedAdResult> ShowInterstitial(InterstitialType type);
    Task<RewardedAdResult> Show(AdKind kind, AdOccasion occasion);
    Task<RewardedAdResult> Play(AdSlot* slot, AdOccasion occasion);
    Task<void> ShowAtStart();

    Client& _client;
    const std::shared_ptr<AdsPlatform> _platform;
    std::list<AdSlot> _slots; // the first one that is ready is shown
    bool _isAdBeingShown = false;
    bool _isResting = false;
    Timer _first;
    Offerwall _wall;

public:
    Lifetime lifetime;
};
