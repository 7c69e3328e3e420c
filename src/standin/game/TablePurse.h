#pragma once

#include "standin/game/TableCompany.h"

// How the balances change once all have paid their stake. The tiles of the Risky modes multiply it: then the losers pay
// the rest, but never more than they have. The winners share all of that but what the table keeps, in per cent.
std::vector<int64_t> SharePot(const std::vector<bool>& isWinner, const std::vector<int64_t>& chips, int64_t stake,
                              int64_t multiplier, int32_t tableShare);

// How a game has ended for its players.
struct GameVerdict {
    std::vector<bool> IsWinner; // by seats
    bool IsDraw = false;        // all go on, and nothing changes hands
    int32_t Multiplier = 1;
};

// What a game costs those who sit at a table, and what it brings them.
class TablePurse {
public:
    TablePurse(const TableOptions& options, TableCompany& company) : _options(options), _company(company) {}

    int64_t Stake() const { return _options.IsGift() ? 0 : _options.Bet; } // a game that was won as a gift has none
    void TakeStake(TableSeat& seat);
    void TakeBid(TableSeat& seat); // of who begins by it
    void CountLoss(Account& account) const;

    // The accounts change at once. The players see their balances move before they see the result.
    std::vector<GameResultPlayer> PayOut(const GameVerdict& end);
    void TellBalances();
    std::vector<TournamentGameResultPlayer> TournamentResults(const GameVerdict& end) const;

private:
    struct Change {
        int64_t Before = 0;
        int64_t LevelReward = 0;
    };

    int64_t Settle(Account& account, bool isWinner, int64_t change) const;
    void TellBalance(TableSeat& seat, const Change& change, CurrencyUpdateChangeReason reason);
    void TellUpdate(const Account& account, const UserInfoUpdateResponse& update);

    const TableOptions& _options;
    TableCompany& _company;
    std::vector<Change> _changes; // by seats, until they are told
};
