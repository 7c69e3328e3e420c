#pragma once

#include "game/messages/Envelope.h"
#include "game/messages/GameMessages.h"
#include "game/table/TileGrid.h"

#include <map>
#include <random>
#include <set>

// How the judge decides what the messages leave open, as an okey player expects it.
struct JudgeRules {
    static constexpr int32_t TilesOfStarter = 22; // the others have one less
    static constexpr int32_t TilesInPool = 20;
    static constexpr int32_t MostDoubles = 4;         // a finish counts up to so many times
    static constexpr int32_t UnopenedCost = 2;        // times the base penalty
    static constexpr int32_t PairsCost = 2;           // times what is left in the hand
    static constexpr std::array BidsToBegin{1, 2, 3}; // tickets
};

struct RoundSettings {
    GameType Mode = GameType::Basic;
    int32_t PlayerCount = 4;
    int32_t Starter = 0;
    bool IsIncremental = false;
    bool IsTeam = false;
};

// What everybody is told about a penalty.
struct Penalty {
    int32_t Seat = 0;
    int32_t Amount = 0;
    InGameNotification Reason = InGameNotification::InvalidHandOpened;
    int32_t Other = -1; // who took the okey
};

struct RoundSeat {
    std::vector<TilePtr> Hand;
    std::vector<TilePtr> Discards;      // the first one lowest
    std::vector<TilePtr> TakenFromLeft; // everybody saw them
    OpenType Opened = OpenType::None;
    int32_t OpenNumber = -1;
    int32_t Penalty = 0;
};

// The judge of one round. It knows all tiles, believes nobody, and a move that is not legal changes nothing.
class Round {
public:
    Round(const RoundSettings& settings, std::mt19937& random) : Round(settings, Shuffle(random)) {}

    // With the tiles as they are dealt: the indicator, the hands from the first seat on, the pool. Others stay out of
    // play.
    Round(const RoundSettings& settings, const std::vector<int32_t>& tileIds);

    const RoundSettings& Settings() const { return _settings; }
    const ModeRules& Rules() const { return _rules; }
    int32_t Indicator() const { return _indicator; }
    int32_t Turn() const { return _turn; }
    int32_t TurnCount() const { return _turnCount; } // from 1
    const RoundSeat& At(int32_t seat) const { return _seats.at(seat); }
    const TileGrid& Grid() const { return _grid; }
    std::vector<Line> Lines() const;
    int32_t PoolCount() const { return static_cast<int32_t>(_pool.size()); }
    int32_t Next(int32_t seat) const { return (seat + 1) % _settings.PlayerCount; }
    int32_t Previous(int32_t seat) const { return (seat + _settings.PlayerCount - 1) % _settings.PlayerCount; }

    // The running turn.
    bool HasDrawn() const { return _hasDrawn; }
    const TilePtr& DrawnTile() const { return _drawnTile; }
    bool IsFromLeft() const { return _isFromLeft; }
    TilePtr TopOfLeftPile() const;

    bool Draw(DrawFrom from);

    // The moves of a turn as they were sent, a discard at the end.
    bool EndTurn(const std::vector<Envelope>& moves);

    // What a player whose time is over has to discard. The tile has been drawn.
    TilePtr ChooseForcedDiscard() const;

    std::vector<Penalty> TakePenalties() { return std::exchange(_penalties, {}); }
    void Punish(const Penalty& penalty);
    bool TakeMultiplierChange() { return std::exchange(_hasMultiplierChanged, false); }
    int32_t Multiplier() const {
        return 1 + (_settings.Mode == GameType::Vorid51 ? 2 : 1) * static_cast<int32_t>(_multipliers.size());
    }

    bool IsOver() const { return _isOver; }
    int32_t Finisher() const { return _finisher; } // -1 if the pool was empty
    std::vector<PlayerScore> Scores() const;

private:
    static std::vector<int32_t> Shuffle(std::mt19937& random);
    bool Apply(const Envelope& move);
    bool Open(const OpenSetRequest& request);
    bool Join(const JoinTileRequest& request);
    bool Split(const SplitTileSetRequest& request);
    bool Throw(const ThrowTileRequest& request);
    void CountMultipliers();
    void PassTurn();
    bool MayOpen(const TileSet& set) const;
    bool IsOpeningValid() const;
    bool IsOpenEnough() const;
    int32_t OpenedScore(bool withLeftTile) const;
    bool FitsOnBoard(const Tile& tile) const;
    TilePtr TakeFromHand(int32_t id);
    void OnLaidDown(const TilePtr& tile);
    void Restore(const std::vector<Line>& lines, const std::map<int32_t, int32_t>& okeyOwners);
    int32_t CostOf(int32_t seat) const;
    int32_t Doubles() const;

    RoundSettings _settings;
    const ModeRules& _rules;
    TileGrid _grid{_rules};
    std::vector<RoundSeat> _seats;
    std::vector<TilePtr> _pool;
    std::map<int32_t, TilePtr> _tiles;
    int32_t _indicator;

    int32_t _turn;
    int32_t _turnCount = 1;
    bool _hasDrawn = true; // the starter holds one tile more
    bool _hasGivenBack = false;
    bool _isFromLeft = false;
    TilePtr _drawnTile;
    OpenType _turnsOpenType = OpenType::None;
    std::vector<TileSetPtr> _setsOfTurn;

    std::map<int32_t, int32_t> _okeyOwners; // who laid an okey onto the board
    std::set<int32_t> _multipliers;
    bool _hasMultiplierChanged = false;
    std::vector<Penalty> _penalties;
    bool _isOver = false;
    int32_t _finisher = -1;
    int32_t _doubles = 1;
};
