#pragma once

#include "game/events/SpinWheelAnalytics.h"
#include "game/events/SpinWheelModels.h"
#include "game/foundation/web/WebService.h"
#include "game/player/LoginEvents.h"
#include "sdk/core/Timer.h"

class BillingManager;
class CurrentUser;
class Prefs;
class ProductInventory;

// What a wheel needs of the client.
struct SpinWheelGround {
    LoginEvents& login;
    WebService& web;
    BillingManager& billing;
    const ProductInventory& products;
    const CurrentUser& user;
    Prefs& prefs;
};

// One wheel: a track of steps, each spun for nothing, for tickets or for money, and when it is used up, tickets open
// the next one. The web service decides what a spin pays.
class SpinWheelService {
public:
    SpinWheelService(SpinWheelKind kind, const SpinWheelGround& ground, const SpinWheelService* league = nullptr);

    Event<> OnEventStarted;
    Event<> OnEventFinished;
    Event<> OnEventResetExpired;
    Event<> OnLateSpin; // a step that was paid earlier was spun: the balances are new, but no screen has shown the win

    SpinWheelAnalytics analytics;

    static constexpr auto UntilBooked = 1s; // the service may hear of a payment so much later than the player

    const SpinWheelKind Kind;
    bool HasSpinBeforeInThisSession = false;
    bool OwesSpin = false; // for money: if its screen goes with the connection, the next login spins it

    // The fortune teller's wheel has no times.
    bool IsActive() const { return _config.is_open; }
    bool HasEventStarted() const;
    bool HasEventFinished() const;
    bool HasResetExpired() const;                                    // too late for another track
    std::chrono::milliseconds StartTime() const { return _start; }   // on the frame clock
    std::chrono::milliseconds FinishTime() const { return _finish; } // the same; 0 if there is no event
    std::chrono::seconds RemainingTime() const;                      // to its start, then to its end
    bool IsUsedUp() const { return _config.is_depleted; }            // the track
    const SpinWheelData& GetData() const { return _config; }
    bool HasLastPurchaseNotConsumed() const { return _config.last_purchase_not_consumed; }
    bool IsInDoubt() const { return _isInDoubt; } // an answer was lost, and asking again has failed
    int32_t UserWheelId() const;                  // how many tracks this player has had here

    size_t GetCurrentStepIndex() const;
    SpinWheelStep GetCurrentStep() const; // an empty one if there is none
    SpinWheelModel GetModel() const;      // its slices lie in a new order each time, but for the first one

    Task<bool> FetchSpinWheelData();                // false: all is as it was
    Task<std::optional<int64_t>> SendSpinRequest(); // what it pays; nothing if it was refused or the answer is lost
    Task<std::optional<int64_t>> FindLostPrize();   // what a spin has paid whose answer was lost
    Task<bool> SendResetRequest();                  // then the next track is there
    Task<bool> SpinPaidStep();                      // a step that was paid and never spun; true if none is left
    bool IsSpinningPaidStep() const { return _spinningPaid && !_spinningPaid->HasEnded(); }
    void OnCollected() { analytics.SetData(_config); } // from now on reports tell of the next step

private:
    struct Traits;

    static const Traits& TraitsOf(SpinWheelKind kind);
    template <Record T> Task<std::optional<T>> Ask(const WebCall& call, WebFields fields = {});
    Task<bool> Initialize();
    Task<bool> Fetch(bool isSpinOwed);
    Task<std::optional<int64_t>> Spin();
    Task<bool> SpinPaid();
    void Configure(SpinWheelData config);
    void Take(SpinWheelData config);
    void GoOnWithNextTrack();
    void SetupTimers();
    void CountWheel(int32_t eventId);
    Task<void> Begin();
    void Clear();

    const Traits& _traits;
    SpinWheelGround _ground;
    SpinWheelData _config;
    bool _hasDepletedPurchasedOnce = false;
    bool _isInDoubt = false;
    int _questions = 0; // that were put to the service
    int _answered = 0;  // the last of them whose answer counts
    std::chrono::milliseconds _start{0};
    std::chrono::milliseconds _finish{0};
    Timer _toStart;
    Timer _toFinish;
    Timer _toResetExpiry;
    std::optional<Task<std::optional<int64_t>>> _spinning;
    std::optional<Task<bool>> _spinningPaid;

public:
    Lifetime lifetime;
};
