/*
 * Draws a table and lets the player move tiles on it by touch. Once per frame `Update` reads the
 * table and turns it into a state, seat rows and tile views, and signals go out when a value has
 * changed. A touch lives in `_drag` from press to release: it may grow into a whole set, follows
 * the finger and ends in `Drop`, which asks the rack or a pile to make the move. The views in
 * `_tiles` are keyed by tile, so a tile keeps its view while it travels. Until `SetTable` has been
 * called there is nothing to show.
 */
#include "views/table/TableView.h"

#include "engine/kit/Portraits.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

constexpr double dragThreshold = 10; // a finger trembles
constexpr auto holdTime = 500ms;     // picks up the whole set
// How far a held tile floats above the finger. `ShowAim` and `Drop` subtract the same amount, so
// the tile lands where it is seen and not where the finger is.
constexpr double raised = 22;
constexpr double heldOrder = 500;
// Comes to 1.5 per second, so the way between 0.85 and 1 takes about a tenth of a second.
constexpr double growth = 0.15 / 0.1; // of the board, per second
// New tiles start one after another: the first at once, the second after 40 ms, the thirteenth
// after 480 ms. From the fourteenth on they share the limit of 500 ms, so a full deal does not
// drag on.
constexpr auto dealStep = 40ms;
constexpr auto longestDeal = 500ms;
constexpr auto changeTime = 2s;

// The device in front of a player.
const char* DeviceOf(const Player& player) {
    switch (player.Platform()) {
    case PlayerPlatform::Web:
    case PlayerPlatform::WebGl:
        return "computer";
    case PlayerPlatform::Unknown:
        return "";
    default:
        return "phone";
    }
}

// Bronze, silver or gold.
bool HasCup(const Player& player) {
    // Just the last two digits count: 203 leaves 3 and has a cup, 204 leaves 4 and has none. A
    // player without tournament info or cup type counts as 0.
    const int32_t trophy = player.TournamentInfo ? player.TournamentInfo->CupType.value_or(0) % 100 : 0;
    return trophy >= 1 && trophy <= 3;
}

// As it is easily told to a friend: "12 34".
QString InPairs(int64_t password) {
    // Spaces go in from the back, so the places still to come do not shift. The pairs are counted
    // from the front: "12345" gets a space at 4, then at 2, and becomes "12 34 5". With an even
    // length the first place is the end of the text and is skipped.
    QString text = QString::number(password);
    for (qsizetype place = text.size() - text.size() % 2; place > 0; place -= 2) {
        if (place < text.size())
            text.insert(place, ' ');
    }
    return text;
}

} // namespace

TableView::TableView() {
    FrameClock::Instance().Each(FrameStep::CommandQueue, lifetime, [this] { Update(); });
}

// The frame callback holds `this`, so its lifetime has to end along with the view.
TableView::~TableView() { lifetime.End(); }

// Needs a table, as the rules are read at once. The time bonus is kept as a pointer and must
// outlive its use here. With the old views gone, the tiles of the new table count as new and are
// dealt in by the next `UpdateTiles`.
void TableView::SetTable(std::shared_ptr<Table> table, const TimeBonusHelper& timeBonus) {
    EndDrag();
    _tiles.clear();
    _table = std::move(table);
    _timeBonus = &timeBonus;
    _layout.hasPairs = _table->GetRules().HasPairs;
    Q_EMIT tableChanged();
}

void TableView::SetCaption(const QString& caption) {
    _caption = caption;
    Q_EMIT tableChanged();
}

void TableView::SetInfoShown(bool isShown) {
    // `std::exchange` stores the new value and hands back the old one, so the signal is sent on a
    // real change and not on a repeated call. Other setters here work the same way.
    if (std::exchange(_isInfoShown, isShown) != isShown)
        Q_EMIT infoShownChanged();
}

void TableView::SetMenuOpen(bool isOpen) {
    if (std::exchange(_isMenuOpen, isOpen) != isOpen)
        Q_EMIT menuChanged();
}

QString TableView::RackLook() const {
    switch (_table ? _table->GetRules().Mode : GameType::Basic) {
    case GameType::Tournament:
        return "tournament";
    case GameType::Risky:
    case GameType::Vorid51:
        return "risky";
    case GameType::Social:
        return "social";
    default:
        return "classic";
    }
}

// Clears the marks on tiles and the freeze. The score, the flags for the buttons and the end times
// of hints are left as they are.
void TableView::Hand::Reset() {
    invalid.clear();
    joinable.clear();
    turned.clear();
    lastPulled.reset();
    isFrozen = false;
}

// --- What there is to see

// An okey shows its gold side at tables with help, and where the player has turned it.
QString TableView::FaceOf(const Tile& tile) const {
    if (tile.IsEmpty())
        return "back";
    const bool isMultiplier = _table->GetRules().HasMultiplierTiles && tile.IsMultiplier(_table->GetIndicator());
    const QString times = isMultiplier ? "times-" : "";
    if (tile.IsFakeJoker())
        return times + "fake";
    // The tile comes as a reference, so it is looked up among the turned ones by address. Two
    // equal okeys can thus show different sides.
    const bool isGold =
        tile.IsJoker
        && (_table->GetGameData().IsHelpGame
            || std::ranges::any_of(_hand.turned, [&](const TilePtr& each) { return each.get() == &tile; }));
    return times + (isGold ? "okey-" : "") + tile.ColorNumberFormat().replace(':', '-');
}

// The order matters. `UpdateState` settles whose turn it is, which `MoveBalance` reads for the
// seats and which sets the size `MoveBoard` heads for. The board scale must be final before
// `UpdateTiles` asks the layout for places.
void TableView::Update() {
    if (!_table || !_tileLayer)
        return;
    UpdateState();
    UpdateSeats();
    MoveBoard();
    UpdateTiles();
}

// Builds the whole state afresh, so a field whose condition no longer holds falls back to its
// default. It is compared with the last state as a whole at the end.
void TableView::UpdateState() {
    Table& table = *_table;
    TableState state;
    for (int32_t place = 0; place < table.GetPlayerCount(); ++place) {
        const TurnTimer& timer = table.GetRack(place).Timer();
        if (timer.IsRunning()) {
            state.turnPlace = place;
            // Rounding to steps of 1/400 keeps the state equal over several frames and saves
            // signals: 0.5012 becomes 200/400, which is 0.5.
            state.timeLeft = std::clamp(std::round(timer.Ratio() * 400) / 400, 0.F, 1.F); // as much as one can see
        }
    }
    if (PlayerRack* rack = table.GetPlayerRack()) {
        state.isOwnTurn = rack->IsOnTurn();
        state.hasDrawn = !rack->MayDraw();
        std::tie(state.rackScore, state.isPenalty) = _hand.score;
        state.canOpenRuns = _hand.canOpenRuns;
        state.canRecall = _hand.canRecall;
        state.canJoin = _hand.canJoin;
        state.isFrozen = _hand.isFrozen;
        const auto& bonus = _timeBonus->Phase();
        if (bonus && table.GetRules().HasTimeBonus) {
            // The bonus can be collected when its countdown is at zero and there is a reward.
            // Until then the text shows the phase's own representation.
            state.isTimeBonusReady = bonus->Seconds() == 0 && bonus->Reward > 0;
            state.timeBonus =
                state.isTimeBonusReady ? Localization::Localized("collect_time_bonus") : bonus->Representation();
        }
    }
    state.isWatching = !table.GetPlayerRack();
    state.multiplier = _multiplier;
    const auto now = FrameClock::Instance().Now();
    state.areSeatsExpanded = now < _hand.seatsExpandedUntil;
    state.canShowThrown = state.isOwnTurn && table.GetRules().Mode == GameType::Tournament;
    // The view of thrown tiles closes by itself when the turn ends, as it is allowed just during
    // the own turn in a tournament.
    if (!state.canShowThrown)
        _layout.showsThrown = false;
    if (table.GetPassword() != 0 && !state.isOwnTurn)
        state.password = InPairs(table.GetPassword());
    if (now < _hand.hintUntil)
        state.hint = Localization::Localized("ui_table_left_tile_hint");
    const GameData& data = table.GetGameData();
    state.isHelpGame = data.IsHelpGame;
    state.isTeamGame = data.IsTeamGame;
    state.poolCount = table.GetPool().GetTileCount();
    // The count stays hidden for an empty pool and while it equals the number the rules name for
    // hiding.
    state.isPoolCountShown = state.poolCount > 0 && state.poolCount != table.GetRules().HiddenPoolCount;
    // Before the first round there is no indicator to show.
    if (table.GetRound() > 0)
        state.indicator = Tile::Make(table.GetIndicator(), table.GetIndicator())->ColorNumberFormat().replace(':', '-');
    state.stake = Formats::ChipFormat(data.Bet);
    state.round = table.GetRound();
    state.roundCount = data.MaxRound;
    state.hasPairs = table.GetRules().HasPairs;
    if (data.IsIncrementGame) {
        // The shown limit is one above the grid's value: 100 there is shown as 101.
        state.runLimit = table.GetGrid().GetMinScoreToOpen(TileGrid::RunList) + 1;
        state.pairLimit = state.hasPairs ? table.GetGrid().GetMinScoreToOpen(TileGrid::PairList) + 1 : 0;
    }
    // Has to come before the exchange below, while `_state` still tells whose turn it was in the
    // last frame. Acting on the change alone leaves other calls of `Magnify` in force until the
    // turn passes.
    if (state.isOwnTurn != _state.isOwnTurn)
        Magnify(state.isOwnTurn);
    if (std::exchange(_state, state) != state)
        Q_EMIT stateChanged();
}

void TableView::UpdateSeats() {
    std::vector<SeatRow> rows;
    for (int32_t place = 0; place < _table->GetPlayerCount(); ++place) {
        const Rack& rack = _table->GetRack(place);
        const Player& player = rack.GetPlayer();
        const ShownChips& chips = MoveBalance(static_cast<size_t>(place), player);
        // A negative score leaves the text empty, while 0 is shown as a number. A locked table
        // shows no score at all.
        const int32_t opened = rack.GetPlayerScore();
        // The amount is formatted without its sign, so the sign is put in front here.
        const QString sign = chips.change > 0 ? "+" : "\u2212";
        rows.push_back({!player.UserId.isEmpty(), rack.PlayerName(), Formats::ChipFormat(chips.amount), player.Level,
                        Portraits::NameOf(player.UserId), Portraits::FrameOf(player.FrameId), DeviceOf(player),
                        HasCup(player), rack.GetPenalty(), opened < 0 || _isLocked ? "" : QString::number(opened),
                        chips.change == 0 ? "" : sign + Formats::ChipFormat(std::abs(chips.change))});
    }
    if (rows != _seats.Rows())
        _seats.Set(std::move(rows));
}

// Keeps the balance that is on show at a seat, which may lag behind the player's real one. A rise
// from 1000 to 1500 shows 1500 with a change of 500 for two seconds. During the own turn the old
// amount stays, and the whole difference appears afterwards.
const TableView::ShownChips& TableView::MoveBalance(size_t place, const Player& player) {
    const auto now = FrameClock::Instance().Now();
    ShownChips& shown = _chips.at(place);
    // Someone else has the seat: the new balance is taken over as it is, or the difference between
    // two players would look like a win or a loss.
    if (shown.userId != player.UserId)
        shown = {player.UserId, player.Chips};
    if (shown.amount != player.Chips && !_state.isOwnTurn) {
        shown.change = player.Chips - shown.amount;
        shown.changeEnd = now + changeTime;
        shown.amount = player.Chips;
    }
    if (now >= shown.changeEnd)
        shown.change = 0;
    return shown;
}

// True while a change is on show or a balance is still held back.
bool TableView::HasBalancesToMove() const {
    for (int32_t place = 0; place < _table->GetPlayerCount(); ++place) {
        const ShownChips& shown = _chips.at(static_cast<size_t>(place));
        if (shown.change != 0 || shown.amount != _table->GetRack(place).GetPlayer().Chips)
            return true;
    }
    return false;
}

// --- Tiles that fit to a set on the board are marked at tables with help.

void TableView::FindJoinableTiles() {
    // Cleared before the checks, so that no marks stay behind when the player has no rack or the
    // table gives no help.
    _hand.joinable.clear();
    PlayerRack* rack = _table ? _table->GetPlayerRack() : nullptr;
    if (!rack || !_table->GetGameData().IsHelpGame)
        return;
    for (const auto& [tile, cells] : rack->GetJoinableTiles()) {
        if (!tile->IsJoker)
            _hand.joinable.insert(tile);
    }
}

// Works out the cells from the drag as it is now. Without a moving drag the list is empty, so the
// same call that marks the cells also removes the marks, as in `EndDrag`.
void TableView::ShowJoinableCells() {
    QVariantList cells;
    PlayerRack* rack = _table ? _table->GetPlayerRack() : nullptr;
    if (_drag && _drag->hasMoved && rack && rack->IsOnTurn() && _table->GetGameData().IsHelpGame) {
        for (int32_t list = 0; list < _table->GetGrid().GetListCount(); ++list) {
            for (const Index2D& cell : rack->GetJoinableIndicesInGridAt(list, _drag->held))
                cells += TableLayout::OnBoard({cell, list});
        }
    }
    if (std::exchange(_joinableCells, cells) != cells)
        Q_EMIT joinableCellsChanged();
}

// Cells are small: so that the player sees where the tile would land.
void TableView::ShowAim() {
    QVariantList aim;
    if (_drag && _drag->hasMoved && !_drag->set && _table->GetGameData().IsHelpGame) {
        const QPointF middle(TableLayout::tile.width() / 2, TableLayout::tile.height() / 2);
        // The middle of the floating tile, the same point that `Drop` uses. The marked cell is
        // therefore the one the tile is dropped on. A set gets no aim, since it opens without
        // regard to the cell.
        if (const auto cell = _layout.CellAt(_drag->finger - _drag->grip + QPointF(0, -raised) + middle))
            aim = {TableLayout::RowOf(*cell), TableLayout::ColumnOf(*cell)};
    }
    if (std::exchange(_aim, aim) != aim)
        Q_EMIT aimChanged();
}

// `ticking` remembers the sound that was started, so that this one can be stopped later.
void TableView::Hand::OnLastSeconds(bool areRunning) {
    if (areRunning)
        ticking = AudioManager::PlaySfx(SoundType::FiveSec);
    else
        AudioManager::StopSfx(ticking);
}

void TableView::Magnify(bool isMagnified) {
    if (std::exchange(_isMagnified, isMagnified) != isMagnified)
        Q_EMIT magnifiedChanged();
}

void TableView::MoveBoard() {
    const double wanted = _isMagnified ? 1 : 0.85;
    // Remains true in the frame that takes the last step, so the tiles on the board are still
    // carried along with it. It turns false one frame later.
    _isBoardMoving = _layout.boardScale != wanted;
    if (!_isBoardMoving)
        return;
    // Counts on a frame of 16 ms and moves 0.024 per call, so the full way takes seven calls. The
    // limits below let the scale land exactly on the wanted value, or the comparison above would
    // never find it equal.
    const double step = growth * 0.016;
    _layout.boardScale = _layout.boardScale < wanted ? std::min(wanted, _layout.boardScale + step)
                                                     : std::max(wanted, _layout.boardScale - step);
    Q_EMIT boardScaleChanged();
}

// Gives the view of a tile and makes it on first use. A new view starts at the place's origin,
// from where `Settle` then sends it to its corner.
TileView& TableView::ViewOf(const TilePtr& tile, const TilePlace& place) {
    auto& view = _tiles[tile];
    if (!view) {
        view.reset(qobject_cast<TileView*>(_tileComponent->create(_tileComponent->creationContext())));
        view->setParentItem(_tileLayer);
        view->PutAt(place.origin, place.size, place.order);
    }
    return *view;
}

// Chooses how a tile travels. On a board that is changing size it is carried along, within the
// rack it is arranged, and between other places it flies.
TileMove TableView::MoveOf(const TileView& view, const TilePlace& place) const {
    if (place.isOnBoard && _isBoardMoving)
        return TileMove::Carried;
    const bool isInHand = TableLayout::rack.contains(view.position()) && TableLayout::rack.contains(place.corner);
    return isInHand ? TileMove::Arranged : TileMove::Flown;
}

void TableView::UpdateTiles() {
    const auto now = FrameClock::Instance().Now();
    const auto places = _layout.PlaceAll(*_table);
    // Views of tiles that have no place any more go away here, before new ones are made.
    std::erase_if(_tiles, [&](const auto& entry) { return !places.contains(entry.first); });
    auto delay = 0ms;
    for (const auto& [tile, place] : places) {
        // Must be asked before `ViewOf`, which adds the missing entry.
        const bool isNew = !_tiles.contains(tile);
        TileView& view = ViewOf(tile, place);
        const bool isHeld = _drag && std::ranges::find(_drag->tiles, tile) != _drag->tiles.end();
        // A held tile gets its position from `FollowFinger`. Settling it here would pull it back
        // to its place.
        if (!isHeld)
            view.Settle(place.corner, place.size, place.order, isNew ? TileMove::Flown : MoveOf(view, place), delay);
        view.setVisible(!place.isHidden || isHeld);
        if (isNew)
            delay = std::min(delay + dealStep, longestDeal);
        // Noted before `view.Update`, which may finish the movement. Moving before and resting
        // after means that the tile has landed on the board in this frame, and the device gives
        // one light tap.
        const bool hasLanded = view.IsMoving() && place.isOnBoard;
        view.SetLooks({.face = FaceOf(*tile),
                       .isSquat = place.isOnBoard && !view.IsMoving() && !isHeld,
                       .isHeld = isHeld,
                       .isInvalid = _hand.invalid.contains(tile),
                       .isJoinable = _hand.joinable.contains(tile),
                       .isNew = _hand.lastPulled == tile && TableLayout::rack.contains(place.corner),
                       .isTurned = _hand.turned.contains(tile),
                       .isUnnamed = tile->IsEmpty() && tile != _table->GetPool().GetTopTile()});
        view.Update(now);
        if (hasLanded && !view.IsMoving())
            AudioManager::PlayHaptic(HapticPresetType::LightImpact);
    }
}

// --- The finger

TilePtr TableView::FindTileAt(QPointF point) const {
    // No tile can be grasped by a watcher, who has no rack, or while the view is locked. A point
    // in the rack is looked up by its cell, which may be empty.
    PlayerRack* rack = _table ? _table->GetPlayerRack() : nullptr;
    if (!rack)
        return nullptr;
    if (_isLocked)
        return nullptr;
    if (TableLayout::rack.contains(point))
        return rack->GetRackList().At(TableLayout::RackCellAt(point));
    // The pile is small for a finger, so its area reaches 10 further to the sides and the top and
    // 25 further down.
    if (QRectF(TableLayout::drawPile, TableLayout::tile).adjusted(-10, -10, 10, 25).contains(point))
        return _table->GetPool().GetTopTile();
    return TableLayout::PileOf(3).contains(point) ? _table->GetPlayerStack()->GetTopTile() : nullptr;
}

void TableView::mousePressEvent(QMouseEvent* event) {
    PanelView::mousePressEvent(event);
    const QPointF point = event->position();
    const TilePtr tile = FindTileAt(point);
    // While the hand is frozen, known tiles stay put. An empty tile, whose face is not known yet,
    // can still be picked up.
    if (tile && _hand.isFrozen && !tile->IsEmpty())
        return; // until the server has named the drawn one
    if (!tile) {
        // A press on the draw pile that finds no tile gives the pool a chance to raise its alert.
        const bool isAtDrawPile = QRectF(TableLayout::drawPile, TableLayout::tile).contains(point);
        if (_table && isAtDrawPile)
            _table->GetPool().TriggerAlertIfAny();
        return;
    }
    // A press alone moves nothing. The grip is the distance from the tile's corner to the finger
    // and keeps the tile from jumping under it. The tile needs a view by now, as `at` throws
    // without one.
    _drag = Drag{{tile}, tile, nullptr, point - _tiles.at(tile)->position(), point, point};
    _hold.Start(holdTime, [this] { OnLongPress(); });
}

// The neighbours that belong to the held tile come along.
void TableView::OnLongPress() {
    if (!_drag || _drag->hasMoved)
        return;
    const TileSetPtr set = _table->GetPlayerRack()->FindSet(_drag->held);
    if (!set) {
        // A lone okey is turned over instead. `erase` reports whether it was turned: if so it is
        // now back, and if not it is inserted. Tables with help show the gold side anyway.
        if (_drag->held->IsJoker && !_table->GetGameData().IsHelpGame && !_hand.turned.erase(_drag->held))
            _hand.turned.insert(_drag->held);
        return;
    }
    _drag->set = set;
    _drag->tiles = set->GetTiles();
    // The finger may be at rest, so the set is lifted at once with the last known point. Having a
    // set also lifts the threshold in `FollowFinger`.
    FollowFinger(_drag->finger);
}

void TableView::mouseMoveEvent(QMouseEvent* event) { FollowFinger(event->position()); }

void TableView::FollowFinger(QPointF point) {
    if (!_drag)
        return;
    _drag->finger = point;
    // Shorter ways still count as a press, so a long press can follow. Once the tile has moved the
    // threshold no longer matters, even if the finger returns to its start.
    if (!_drag->hasMoved && !_drag->set && QLineF(_drag->start, point).length() < dragThreshold)
        return;
    if (!_drag->hasMoved) {
        // Done once, at the first real movement. If the pile does not give the tile, the drag ends
        // and the tile stays where it was.
        if (!TakeFromPile())
            return EndDrag();
        _drag->hasMoved = true;
        ShowJoinableCells();
    }
    const auto& tiles = _drag->tiles;
    const auto held = std::ranges::find(tiles, _drag->held) - tiles.begin();
    for (size_t i = 0; i < tiles.size(); ++i) {
        // The held tile stays under the finger and the others line up beside it. With the second
        // of three tiles held, they lie at -1, 0 and 1 tile widths. The index is made signed
        // first, since those on the left need a negative offset.
        const double beside = static_cast<double>(static_cast<std::ptrdiff_t>(i) - held) * TableLayout::tile.width();
        _tiles.at(tiles[i])->PutAt(point - _drag->grip + QPointF(beside, -raised), 1, heldOrder + double(i));
    }
    ShowAim();
}

// A tile from a pile belongs to the hand as soon as it moves. The same touch goes on with it.
bool TableView::TakeFromPile() {
    // A tile that tops neither pile is in the hand already and needs no taking.
    const TilePtr& tile = _drag->held;
    if (tile == _table->GetPool().GetTopTile())
        return _table->GetPool().TryToPushTileToPlayerRack(tile);
    if (tile == _table->GetPlayerStack()->GetTopTile())
        return _table->GetPlayerStack()->TryToPush(tile);
    return true;
}

void TableView::mouseReleaseEvent(QMouseEvent*) {
    // A tap without movement drops nothing.
    if (_drag && _drag->hasMoved)
        Drop();
    EndDrag();
}

// When the touch is taken away nothing is dropped, and the next frame settles the tile back at its
// place.
void TableView::mouseUngrabEvent() { EndDrag(); }

void TableView::EndDrag() {
    _hold.Cancel();
    _drag.reset();
    ShowJoinableCells();
    ShowAim();
}

void TableView::Drop() {
    // The drag is taken out first, so whatever the moves below set off finds no tile held any
    // more.
    const Drag drag = *std::exchange(_drag, std::nullopt);
    PlayerRack& rack = *_table->GetPlayerRack();
    const QPointF corner = drag.finger - drag.grip + QPointF(0, -raised);
    const QPointF middle = corner + QPointF(TableLayout::tile.width(), TableLayout::tile.height()) / 2;
    // The areas are wider than what is drawn, to forgive a loose aim. Where they overlap the first
    // match wins, and the rack comes first.
    if (TableLayout::rack.adjusted(-20, -40, 20, 40).contains(middle)) {
        const Index2D cell = TableLayout::RackCellAt(middle);
        // If the whole set cannot be moved there, the held tile is at least inserted alone.
        if (!drag.set || !rack.TryToMoveTileSetAt(drag.set, cell, drag.held))
            rack.TryToInsertAt(cell, drag.held);
    } else if (drag.held->IsEmpty()) {
        return; // it is in the hand, and nobody knows yet what it is
    } else if (TableLayout::PileOf(0).adjusted(-30, -30, 60, 30).contains(middle) && !drag.set) {
        rack.TryToPushTileToStackPile(drag.held);
    } else if (TableLayout::finish.contains(middle) && rack.GetRackList().Count() == 1) {
        rack.TryToPushTileToStackPile(drag.held); // the last one, onto the indicator or the pile
    } else if (TableLayout::PileOf(3).adjusted(-60, -30, 30, 30).contains(middle)) {
        _table->GetPlayerStack()->TryToPullFromRack(drag.held);
    } else if (const auto cell = _layout.CellAt(middle)) {
        // For a set it is enough to be dropped on any cell, as the cell is not passed on.
        if (drag.set)
            rack.TryToOpenSet(drag.set);
        else
            TryToJoin(drag.held, *cell, middle);
    }
    // A move can change both the hand and the board, so the marks are worked out anew.
    FindJoinableTiles();
}

// A tile that does not fit lies in the hand where it was dropped.
void TableView::TryToJoin(const TilePtr& tile, GridIndex cell, QPointF middle) {
    if (!_table->GetPlayerRack()->TryToJoinTileAt(tile, cell))
        _table->GetPlayerRack()->TryToInsertAt(TableLayout::RackCellAt(middle), tile);
}

// A drawn tile lies in the hand without a face until its name arrives. The named tile is another
// object, so the view is handed from the old key to the new one and does not have to be dealt in
// again.
void TableView::OnTileNamed(const TilePtr& tile) {
    _hand.lastPulled = tile;
    if (tile->IsJoker)
        _hand.turned.insert(tile);
    const TilePtr& top = _table->GetPool().GetTopTile();
    // The top of the pool is empty too, but it is not the drawn one and has to keep its view.
    const auto unknown =
        std::ranges::find_if(_tiles, [&](const auto& entry) { return entry.first->IsEmpty() && entry.first != top; });
    if (unknown == _tiles.end())
        return;
    // The finger may already hold the nameless tile, and the drag goes on with the named one. This
    // has to happen before `extract`, after which `unknown` can no longer be used.
    if (_drag && _drag->held == unknown->first)
        _drag->tiles = {_drag->held = tile};
    auto entry = _tiles.extract(unknown);
    entry.key() = tile;
    _tiles.insert(std::move(entry));
}

// --- The buttons

void TableView::sortRuns() { _table->GetPlayerRack()->SmartSort(); }
void TableView::sortPairs() { _table->GetPlayerRack()->PairSort(); }
// The buttons use the player's rack without a check, so they need a table at which the player
// sits. Those that may change the board look for joinable tiles afterwards, while sorting leaves
// the marks alone.
void TableView::openRuns() {
    _table->GetPlayerRack()->OpenAllRunSet();
    FindJoinableTiles();
}

void TableView::openPairs() {
    _table->GetPlayerRack()->OpenAllPairSet();
    FindJoinableTiles();
}

void TableView::recall() {
    _table->GetPlayerRack()->RecallAll();
    FindJoinableTiles();
}

void TableView::joinAll() {
    _table->GetPlayerRack()->TryToJoinAllTiles();
    FindJoinableTiles();
}

#include "moc_TableView.cpp"
