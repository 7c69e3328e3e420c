#pragma once

#include "game/Client.h"
#include "game/events/ExpressEventService.h"
#include "game/player/analytics/AnalyticsEvent.h"
#include "screens/doors/ExpressDoor.h"

// Reports what the player does on the train.
class ExpressReports {
public:
    explicit ExpressReports(const Client& client) : _client(client) {}

    void OnPressed(EEventDirectory from) const;
    void OnLobbySeen(EEventDirectory from) const;
    void OnRulesSeen() const;
    void OnBettingStarted();
    void OnJourneyStarted();
    void OnWithdrawn();
    void OnBet(int64_t added);
    void OnGameEnded();

private:
    void Track(AnalyticsEvent event, bool hasGame) const;
    int32_t EventId() const;

    const Client& _client;
    int _bets = 0; // of this player, on this journey
    std::chrono::milliseconds _betStart{};
    std::chrono::milliseconds _journeyStart{};
    std::chrono::milliseconds _withdrawal{};
};
