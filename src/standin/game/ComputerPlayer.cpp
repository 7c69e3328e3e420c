#include "standin/game/ComputerPlayer.h"

#include "game/table/TurnRequests.h"

ComputerPlayer::ComputerPlayer(const Round& round)
    : _round(round),
      _grid(round.Rules()),
      _rack(round.Turn(), _grid, *this),
      _left(round.Previous(round.Turn()), *this),
      _right(round.Turn()),
      _player(_rack, _grid, round.Indicator()) {
    _rack.SetPlayerStack(_left);
    _rack.SetStackPile(_right);
    for (const Line& line : round.Lines()) {
        std::vector<TilePtr> tiles;
        for (const int32_t id : line.TileIDs)
            tiles.push_back(Tile::Make(id, round.Indicator()));
        _grid.TryToInsertSet(std::make_shared<TileSet>(tiles, round.Indicator(), round.Rules().BasePenalty), line);
    }
    _grid.EndTurn();
    for (int32_t list = 0; list < _grid.GetListCount(); ++list)
        _grid.SetMinScoreToOpen(list, round.Grid().GetMinScoreToOpen(list));
    const RoundSeat& seat = round.At(round.Turn());
    _rack.AddTiles(seat.Hand, round.Indicator(), {}, 0, 0);
    _rack.SetOpenType(seat.Opened);
}

std::vector<Envelope> ComputerPlayer::PlayTurn(bool overlooksOpening) {
    _rack.OnTileDrawn();
    if (_round.IsFromLeft())
        _rack.SetPulledTileFromLeft(_round.DrawnTile());
    const bool mustLayDown = _round.IsFromLeft() || _rack.GetOpenType() != OpenType::None;
    if (mustLayDown || !overlooksOpening)
        _player.LayDown();
    _rack.TryToPushTileToStackPile(_player.ChooseDiscard(_round.At(_round.Next(_round.Turn())).TakenFromLeft));
    return _moves;
}

void ComputerPlayer::OnTileThrown(const TilePtr& tile, const std::vector<GridCommand>&) {
    _moves = TurnRequests::Of(_rack, _grid, tile);
}
