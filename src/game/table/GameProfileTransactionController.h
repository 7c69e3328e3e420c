#pragma once

#include "game/connection/GameService.h"
#include "game/player/CurrentUser.h"

// What the player's own seat shows of the balance. Changes of chips and tickets are shown one after the other, and only
// while the player has time to look; until then the seat shows the balance before.
class GameProfileTransactionController {
public:
    GameProfileTransactionController(GameService& game, CurrentUser& user, std::function<bool()> canShow);

    struct Balance {
        int64_t Amount = 0;
        int64_t Change = 0; // while it is shown
        bool IsTickets = false;
    };
    Balance Shown() const;
    bool EmptyQueue() const { return _queue.empty(); }

    void HandleChipTicketChange(const std::vector<CurrencyUpdate>& updates);

private:
    struct Transaction {
        bool IsTickets;
        int64_t Old;
        int64_t New;
    };

    void Update();

    CurrentUser& _user;
    std::function<bool()> _canShow;
    std::vector<Transaction> _queue;                 // the first one may be running
    std::optional<std::chrono::milliseconds> _begin; // of its clip

public:
    Lifetime lifetime;
};
