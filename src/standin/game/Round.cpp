#include "standin/game/Round.h"

#include <algorithm>
#include <numeric>

std::vector<int32_t> Round::Shuffle(std::mt19937& random) {
    std::vector<int32_t> ids(Tile::TileCount);
    std::iota(ids.begin(), ids.end(), 0);
    std::ranges::shuffle(ids, random);
    const auto indicator = std::ranges::find_if(ids, [](int32_t id) { return id < Tile::FirstFakeJokerId; });
    std::rotate(ids.begin(), indicator, indicator + 1);
    return ids;
}

Round::Round(const RoundSettings& settings, const std::vector<int32_t>& tileIds)
    : _settings(settings),
      _rules(ModeRules::Of(settings.Mode)),
      _seats(settings.PlayerCount),
      _indicator(tileIds.at(0)),
      _turn(settings.Starter) {
    for (const int32_t id : tileIds)
        _tiles[id] = Tile::Make(id, _indicator);
    auto next = tileIds.begin() + 1;
    const auto deal = [&](std::vector<TilePtr>& to, int32_t count) {
        for (int32_t i = 0; i < count; ++i)
            to.push_back(_tiles[*next++]);
    };
    for (int32_t seat = 0; seat < settings.PlayerCount; ++seat)
        deal(_seats[seat].Hand, JudgeRules::TilesOfStarter - (seat != settings.Starter));
    deal(_pool, JudgeRules::TilesInPool);
}

std::vector<Line> Round::Lines() const {
    std::vector<Line> lines;
    for (const TileSetPtr& set : _grid.GetSets()) {
        const GridIndex cell = *_grid.FindSet(set);
        Line& line = lines.emplace_back();
        line.SetRow(cell.GridListIndex * BoardRows::RunRows + cell.Index.RowIndex);
        line.Column = cell.Index.ColumnIndex;
        for (const TilePtr& tile : set->GetTiles())
            line.TileIDs.push_back(tile->Id);
    }
    return lines;
}

TilePtr Round::TopOfLeftPile() const {
    const auto& discards = _seats[Previous(_turn)].Discards;
    return discards.empty() ? nullptr : discards.back();
}

bool Round::Draw(DrawFrom from) {
    auto& left = _seats[Previous(_turn)].Discards;
    RoundSeat& seat = _seats[_turn];
    if (from == DrawFrom::GiveBack) {
        if (!_isFromLeft || _isOver)
            return false;
        std::erase(seat.Hand, _drawnTile);
        seat.TakenFromLeft.pop_back();
        left.push_back(std::exchange(_drawnTile, nullptr));
        _hasDrawn = _isFromLeft = false;
        _hasGivenBack = true;
        return true;
    }
    const bool isFromLeft = from == DrawFrom::LeftPile;
    std::vector<TilePtr>& pile = isFromLeft ? left : _pool;
    if (_hasDrawn || _isOver || pile.empty() || (isFromLeft && _hasGivenBack))
        return false;
    _drawnTile = pile.back();
    pile.pop_back();
    seat.Hand.push_back(_drawnTile);
    if (isFromLeft)
        seat.TakenFromLeft.push_back(_drawnTile);
    _hasDrawn = true;
    _isFromLeft = isFromLeft;
    return true;
}

// All moves of the turn count, or none.
bool Round::EndTurn(const std::vector<Envelope>& moves) {
    const auto discards = std::ranges::count(moves, ThrowTileRequest::Code, &Envelope::Code);
    if (!_hasDrawn || _isOver || discards != 1 || moves.back().Code != ThrowTileRequest::Code)
        return false;
    const auto lines = Lines();
    const auto hand = _seats[_turn].Hand;
    const auto owners = _okeyOwners;
    const auto penalties = _penalties;
    _turnsOpenType = OpenType::None;
    _setsOfTurn.clear();
    if (std::ranges::all_of(moves, [this](const Envelope& move) { return Apply(move); }))
        return true;
    Restore(lines, owners);
    _seats[_turn].Hand = hand;
    _penalties = penalties;
    return false;
}

void Round::Restore(const std::vector<Line>& lines, const std::map<int32_t, int32_t>& okeyOwners) {
    std::vector<int32_t> limits;
    for (int32_t list = 0; list < _grid.GetListCount(); ++list)
        limits.push_back(_grid.GetMinScoreToOpen(list));
    _grid.Reset();
    for (int32_t list = 0; list < _grid.GetListCount(); ++list)
        _grid.SetMinScoreToOpen(list, limits[list]);
    for (const Line& line : lines) {
        std::vector<TilePtr> tiles;
        for (const int32_t id : line.TileIDs)
            tiles.push_back(_tiles.at(id));
        _grid.TryToInsertSet(std::make_shared<TileSet>(tiles, _indicator, _rules.BasePenalty), line);
    }
    _grid.EndTurn();
    _okeyOwners = okeyOwners;
}

bool Round::Apply(const Envelope& move) {
    const auto read = [&]<class Request>(bool (Round::*apply)(const Request&)) {
        const auto request = RecordCodec<Request>::Unpack(move.Record);
        return request && (this->*apply)(*request);
    };
    switch (move.Code) {
    case OpenSetRequest::Code:
        return read(&Round::Open);
    case JoinTileRequest::Code:
        return read(&Round::Join);
    case SplitTileSetRequest::Code:
        return read(&Round::Split);
    case ThrowTileRequest::Code:
        return read(&Round::Throw);
    default:
        return false;
    }
}

TilePtr Round::TakeFromHand(int32_t id) {
    auto& hand = _seats[_turn].Hand;
    const auto found = std::ranges::find(hand, id, &Tile::Id);
    if (found == hand.end())
        return nullptr;
    const TilePtr tile = *found;
    hand.erase(found);
    return tile;
}

void Round::OnLaidDown(const TilePtr& tile) {
    if (tile->IsJoker)
        _okeyOwners[tile->Id] = _turn;
}

bool Round::MayOpen(const TileSet& set) const {
    const OpenType fixed = _seats[_turn].Opened;
    const OpenType type = fixed != OpenType::None ? fixed : _turnsOpenType;
    if (type == OpenType::None || (type == OpenType::Pairs) == set.IsPair())
        return true;
    return type == OpenType::Runs && (fixed != OpenType::None || IsOpenEnough())
           && _grid.GetSetCountAt(TileGrid::PairList) > 0;
}

bool Round::Open(const OpenSetRequest& request) {
    for (const Line& line : request.SortedLines) {
        std::vector<TilePtr> tiles;
        for (const int32_t id : line.TileIDs) {
            const TilePtr tile = TakeFromHand(id);
            if (!tile)
                return false;
            tiles.push_back(tile);
            OnLaidDown(tile);
        }
        const auto set = std::make_shared<TileSet>(tiles, _indicator, _rules.BasePenalty);
        if (!_grid.FindListFor(*set) || !MayOpen(*set) || !_grid.TryToInsertSet(set, line)
            || _grid.FindSet(set)->Index.ColumnIndex != line.Column)
            return false;
        if (_turnsOpenType == OpenType::None)
            _turnsOpenType = set->IsPair() ? OpenType::Pairs : OpenType::Runs;
        _setsOfTurn.push_back(set);
    }
    return !request.SortedLines.empty();
}

int32_t Round::OpenedScore(bool withLeftTile) const {
    int32_t score = 0;
    for (const TileSetPtr& set : _setsOfTurn) {
        if (set->IsPair() == (_turnsOpenType == OpenType::Pairs) && (withLeftTile || !set->Contains(_drawnTile)))
            score += set->TotalScore();
    }
    return score;
}

bool Round::IsOpenEnough() const {
    if (_turnsOpenType == OpenType::None)
        return false;
    const int32_t list = _turnsOpenType == OpenType::Pairs ? TileGrid::PairList : TileGrid::RunList;
    const bool needsLeftTile = _rules.OpensWithoutLeftTile && _isFromLeft && _turnsOpenType == OpenType::Runs
                               && OpenedScore(false) <= _rules.MinRunScore;
    return OpenedScore(true) > _grid.GetMinScoreToOpen(list) && !needsLeftTile;
}

bool Round::Join(const JoinTileRequest& request) {
    const int32_t row = BoardRows::FromServer(request.ServerRowIndex);
    const GridIndex cell{{request.ColumnIndex, row % BoardRows::RunRows}, row / BoardRows::RunRows};
    const TilePtr tile = TakeFromHand(request.TileId);
    if (!tile || row < 0 || cell.GridListIndex >= _grid.GetListCount())
        return false;
    const bool mayJoin = _seats[_turn].Opened != OpenType::None || IsOpenEnough();
    const auto allowed = _grid.GetJoinableIndicesAt(cell.GridListIndex, *tile, mayJoin);
    if (std::ranges::find(allowed, cell.Index) == allowed.end())
        return false;
    const TilePtr okey = _grid.TryToJoinTileAt(tile, cell).value_or(nullptr);
    OnLaidDown(tile);
    if (!okey)
        return true;
    _seats[_turn].Hand.push_back(okey);
    const int32_t owner = _okeyOwners[okey->Id];
    _okeyOwners.erase(okey->Id);
    const auto first = std::ranges::find(_penalties, owner, &Penalty::Seat);
    if (first != _penalties.end())
        *first = {owner, 2 * _rules.BasePenalty, InGameNotification::DoubleOkeyTileCaptured, _turn};
    else if (owner != _turn)
        _penalties.push_back({owner, _rules.BasePenalty, InGameNotification::OkeyTileCaptured, _turn});
    return true;
}

// Only a run of this turn is cut. The request also names the tiles of the piece and its row: both must be what the cut
// brings.
bool Round::Split(const SplitTileSetRequest& request) {
    const auto opened = std::ranges::find_if(_setsOfTurn, [&](const TileSetPtr& set) {
        return std::ranges::find_first_of(request.TileIds, set->GetTiles(), {}, {}, &Tile::Id) != request.TileIds.end();
    });
    if (opened == _setsOfTurn.end())
        return false;
    *opened = std::make_shared<TileSet>(**opened); // the opening is worth what it was before the cut
    const TileSetPtr piece = _grid.TryToSplit({request.Column, request.Row});
    return piece && _grid.FindSet(piece)->Index.RowIndex == request.NewRow
           && std::ranges::mismatch(request.TileIds, piece->GetTiles(), {}, {}, &Tile::Id).in1 == request.TileIds.end();
}

// A player who lays down all but the discard may do so whatever it is worth.
bool Round::IsOpeningValid() const {
    return _setsOfTurn.empty() || _seats[_turn].Opened != OpenType::None || IsOpenEnough()
           || _seats[_turn].Hand.size() == 1;
}

bool Round::FitsOnBoard(const Tile& tile) const { return !_grid.GetTileJoinableShowIndices(tile).empty(); }

bool Round::Throw(const ThrowTileRequest& request) {
    RoundSeat& seat = _seats[_turn];
    const bool holdsLeftTile = _isFromLeft && std::ranges::find(seat.Hand, _drawnTile) != seat.Hand.end();
    if (holdsLeftTile || !IsOpeningValid())
        return false;
    const TilePtr tile = TakeFromHand(request.TileId);
    if (!tile)
        return false;

    const bool isFirstOpening = seat.Opened == OpenType::None && _turnsOpenType != OpenType::None;
    if (isFirstOpening) {
        seat.Opened = _turnsOpenType;
        seat.OpenNumber = OpenedScore(true);
        if (_settings.IsIncremental)
            _grid.RaiseMinScore(seat.OpenNumber);
    }
    if (seat.Hand.empty()) {
        _finisher = _turn;
        _doubles = (tile->IsJoker ? 2 : 1) * (seat.Opened == OpenType::Pairs ? 2 : 1) * (isFirstOpening ? 2 : 1);
    } else if (tile->IsJoker) {
        _penalties.push_back({_turn, _rules.BasePenalty, InGameNotification::OkeyTileThrown});
    } else if (FitsOnBoard(*tile)) {
        _penalties.push_back({_turn, _rules.BasePenalty, InGameNotification::JoinableTileThrown});
    }
    for (const Penalty& penalty : _penalties)
        Punish(penalty);
    seat.Discards.push_back(tile);
    _isOver = _finisher >= 0 || _pool.empty();
    CountMultipliers();
    PassTurn();
    return true;
}

// The multiplier tiles that lie on the board.
void Round::CountMultipliers() {
    if (!_rules.HasMultiplierTiles)
        return;
    const size_t before = _multipliers.size();
    for (const TileSetPtr& set : _grid.GetSets()) {
        for (const TilePtr& tile : set->GetTiles()) {
            if (tile->IsMultiplier(_indicator))
                _multipliers.insert(tile->Id);
        }
    }
    _hasMultiplierChanged = _multipliers.size() != before;
}

void Round::PassTurn() {
    _grid.EndTurn();
    _turn = Next(_turn);
    ++_turnCount;
    _hasDrawn = _hasGivenBack = _isFromLeft = false;
    _drawnTile = nullptr;
}

void Round::Punish(const Penalty& penalty) { _seats[penalty.Seat].Penalty += penalty.Amount; }

// The tile that was drawn, unless it would cost a penalty.
TilePtr Round::ChooseForcedDiscard() const {
    const auto& hand = _seats[_turn].Hand;
    const auto isCheap = [this](const TilePtr& tile) { return !tile->IsJoker && !FitsOnBoard(*tile); };
    if (_drawnTile && isCheap(_drawnTile))
        return _drawnTile;
    const auto found = std::ranges::find_if(hand, isCheap);
    return found == hand.end() ? hand.back() : *found;
}

int32_t Round::Doubles() const { return std::min(_doubles, JudgeRules::MostDoubles); }

int32_t Round::CostOf(int32_t seat) const {
    const RoundSeat& player = _seats[seat];
    if (player.Opened == OpenType::None)
        return JudgeRules::UnopenedCost * _rules.BasePenalty;
    const int32_t sum = TileSet(player.Hand, _indicator, _rules.BasePenalty).PenaltyScore();
    return player.Opened == OpenType::Pairs ? JudgeRules::PairsCost * sum : sum;
}

std::vector<PlayerScore> Round::Scores() const {
    std::vector<PlayerScore> scores;
    for (int32_t seat = 0; seat < _settings.PlayerCount; ++seat) {
        const bool isPartner = _settings.IsTeam && _finisher >= 0 && seat % 2 == _finisher % 2;
        const int32_t score = seat == _finisher ? -_rules.BasePenalty * Doubles()
                              : isPartner       ? 0
                              : _finisher >= 0  ? CostOf(seat) * Doubles()
                                                : CostOf(seat);
        scores.push_back({score, _seats[seat].Penalty});
    }
    return scores;
}
