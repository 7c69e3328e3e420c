#include "screens/tutorial/Lesson.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/messages/GameMessages.h"
#include "game/player/CurrentUser.h"

#include <QRandomGenerator>

namespace {

constexpr auto turnTime = 100;
constexpr auto hostessMoves = 200ms;
constexpr auto tileMoves = 500ms;
constexpr auto lookAtIt = 300ms;
constexpr auto tilesAreDealt = 900ms;
constexpr int32_t stake = 1'000;

constexpr std::array names{"", "tutorial_name_right", "tutorial_name_top", "tutorial_name_left"};
constexpr std::array ids{"", "-21", "-24", "-18"}; // chosen so that the portraits fit the names

Player PlayerOf(const CurrentUser& user) {
    if (user.IsLoggedIn())
        return {.UserId = user.UserId, .Name = user.Name, .Chips = user.Chips, .Level = user.Level};
    const int number = QRandomGenerator::global()->bounded(100'000, 999'999);
    return {.UserId = "0", .Name = "M" + QString::number(number), .Chips = 100'000, .Level = 30};
}

std::vector<TilePtr> TilesOf(const QStringList& names, int32_t indicator, int32_t (*idOf)(const QString&)) {
    std::vector<TilePtr> tiles;
    for (const QString& name : names)
        tiles.push_back(Tile::Make(idOf(name), indicator));
    return tiles;
}

} // namespace

Lesson::Lesson(Client& client, TableView& view, LessonGuide& guide, GameType mode, bool isFirstTime)
    : client(client),
      view(view),
      guide(guide),
      isFirstTime(isFirstTime),
      table(new Table(*this, {.Mode = mode, .UserId = PlayerOf(client.user).UserId}, view.Views())),
      _player(PlayerOf(client.user)) {
    view.SetTable(table, client.timeBonus, nullptr);
    view.Teach(TaughtMove::None);
    FrameClock::Instance().Each(FrameStep::Update, lifetime, [this] { UpdateGuide(); });
}

int32_t Lesson::IdOf(const QString& tile) {
    const bool isOfSecondDeck = tile.endsWith('\'');
    const auto color = static_cast<int32_t>(QStringLiteral("rbky").indexOf(tile.front()));
    const int32_t number = tile.mid(1).remove('\'').toInt();
    return color * Tile::NumberCount + number - 1 + (isOfSecondDeck ? Tile::DeckCount : 0);
}

QString Lesson::IdOf(Seat who) const { return who == Seat::Player ? _player.UserId : ids.at(static_cast<size_t>(who)); }

TilePtr Lesson::Held(const char* tile) const { return table->GetPlayerRack()->GetTileWithId(IdOf(QString(tile))); }

// --- The table

Task<void> Lesson::Deal(const char* okey, std::vector<Row> hand, Seat turn) {
    std::vector<Player> players{_player};
    for (int32_t place = 1; place < 4; ++place)
        players.push_back({.Position = place,
                           .UserId = IdOf(Seat(place)),
                           .Name = Localization::Localized(names.at(static_cast<size_t>(place))),
                           .Chips = 100'000,
                           .Level = 30});
    const bool hasStake = table->GetRules().Mode == GameType::Risky;
    table->SetGame({.Bet = hasStake ? stake : 0, .IsHelpGame = true, .MaxRound = 1, .Round = 1}, players);

    GameStart start;
    start.Turn = IdOf(turn);
    start.Indicator = IdOf(QString(okey)) - 1;
    start.TurnTime = start.TotalTurnTime = turnTime;
    start.Round = 1;
    start.PoolPileCount = 20;
    start.OpenLimitForRunGrid = table->GetRules().MinRunScore;
    start.OpenLimitForPairGrid = table->GetRules().MinPairs;
    start.Penalties.emplace(); // marks a running game, in which the player on turn still has to draw
    for (const Row& row : hand) {
        for (const QString& tile : QString(row.tiles).split(' '))
            start.TileIds.push_back(IdOf(tile));
    }
    table->Deal(start, 0);
    table->FindRack(start.Turn)->Timer().Pause(true); // without a time limit
    std::vector<std::pair<TilePtr, Index2D>> places;
    for (const Row& row : hand) {
        const auto some = PlacesOf(row);
        places.insert(places.end(), some.begin(), some.end());
    }
    table->GetPlayerRack()->PutInCells(places);
    co_await Delay(tilesAreDealt);
}

std::vector<std::pair<TilePtr, Index2D>> Lesson::PlacesOf(Row row) const {
    std::vector<std::pair<TilePtr, Index2D>> places;
    for (const QString& tile : QString(row.tiles).split(' ')) {
        places.emplace_back(table->GetPlayerRack()->GetTileWithId(IdOf(tile)), row.cell);
        ++row.cell.ColumnIndex;
    }
    return places;
}

// The tile that the finger drops flies to its cell, wherever it was dropped. The others make room meanwhile.
Task<void> Lesson::LayOut(Row row) {
    table->GetPlayerRack()->PutInCells(PlacesOf(row));
    view.Teach(TaughtMove::None);
    co_await Until([this] { return !view.IsCarrying(); });
    PointAt({});
    co_await Delay(lookAtIt);
}

Task<void> Lesson::Until(std::function<bool()> isSo) {
    while (!isSo())
        co_await NextFrame();
}

// --- The hostess

Task<void> Lesson::Say(const char* text, HostessPosition position, HostessState state) {
    guide.SetDark(true);
    guide.Say(Localization::Localized(text), position, state, "");
    co_await Delay(hostessMoves);
}

Task<void> Lesson::Read(const char* text, HostessPosition position, HostessState state, const char* answer) {
    guide.SetDark(true);
    const int before = guide.Answers();
    guide.Say(Localization::Localized(text), position, state, Localization::Localized(answer));
    co_await Until([this, before] { return guide.Answers() > before; });
    co_await BeSilent();
}

Task<void> Lesson::BeSilent() {
    PointAt({});
    Light("");
    guide.BeSilent();
    co_await Delay(hostessMoves);
}

// --- The light and the pointing hand

void Lesson::Light(const QString& tiles, std::vector<Spot> spots) {
    _litTiles.clear();
    for (const QString& tile : tiles.split(' ', Qt::SkipEmptyParts))
        _litTiles.push_back(IdOf(tile));
    _litSpots = std::move(spots);
}

void Lesson::Lighten() {
    Light("");
    guide.SetDark(false);
}

// Called in every frame, because the table may change its shape.
void Lesson::UpdateGuide() {
    guide.SetLit(FindLit());
    guide.SetHand(FindAims());
}

// Neighbouring tiles share one light, and a tile on a lit pile has the light of the pile. The lights grow with the
// board during the player's turn.
QVariantList Lesson::FindLit() const {
    std::vector<QRectF> spots;
    for (const Spot spot : _litSpots)
        spots.push_back(LessonGuide::PlaceOf(spot, view.Layout()));
    std::vector<QRectF> rects;
    for (const auto& [tile, place] : view.Layout().PlaceAll(*table)) {
        if (place.isHidden || std::ranges::find(_litTiles, tile->Id) == _litTiles.end())
            continue;
        const bool isOnBoard = place.zone == TileZone::Board;
        const QSizeF size = isOnBoard ? QSizeF(48, 52) * view.Layout().boardScale : QSizeF(94, 125);
        const QPointF pad = isOnBoard ? QPointF(2, 1) : QPointF(5, 5);
        const QRectF rect(place.corner - pad, size);
        if (std::ranges::none_of(spots, [&rect](const QRectF& spot) { return spot.intersects(rect); }))
            rects.push_back(rect);
    }
    std::ranges::sort(rects, {}, [](const QRectF& rect) { return std::pair(rect.y(), rect.x()); });
    QVariantList lit;
    for (const QRectF& rect : rects) {
        const QRectF last = lit.isEmpty() ? QRectF() : lit.back().toRectF();
        if (last.y() == rect.y() && rect.x() <= last.right() + 1)
            lit.back() = last.united(rect);
        else
            lit += rect;
    }
    for (const QRectF& spot : spots)
        lit += spot;
    return lit;
}

QVariantList Lesson::FindAims() const {
    QVariantList points;
    for (const Aim& aim : _aims) {
        const auto* const cell = std::get_if<Index2D>(&aim);
        points += cell ? QRectF(view.Layout().CornerOf(*cell), TableLayout::tile).center()
                       : LessonGuide::PlaceOf(std::get<Spot>(aim), view.Layout()).center();
    }
    return points;
}

Index2D Lesson::CellOf(const char* tile) const { return *table->GetPlayerRack()->GetRackList().Find(Held(tile)); }

// --- The player's moves

// The tile gets its name in the next frame: else the finger that is just taking it would lose it.
Task<void> Lesson::LetDraw(const char* tile, Row row, int32_t left) {
    PlayerRack& rack = *table->GetPlayerRack();
    const auto place = QString(row.tiles).split(' ').indexOf(tile);
    const Index2D cell{row.cell.ColumnIndex + static_cast<int32_t>(place), row.cell.RowIndex};
    PointAt({Spot::DrawPile, cell});
    view.Teach(TaughtMove::Draw);
    co_await Until([&rack] { return !rack.MayDraw(); });
    co_await NextFrame();
    rack.PlayerView().UnfreezeInteraction();
    table->Draw({{}, IdOf(Seat::Player), left, DrawFrom::Pool, -1, IdOf(QString(tile))});
    co_await LayOut(row);
}

Task<void> Lesson::LetTake(const char* tile, Row row) {
    PlayerRack& rack = *table->GetPlayerRack();
    const auto place = QString(row.tiles).split(' ').indexOf(tile);
    const Index2D cell{row.cell.ColumnIndex + static_cast<int32_t>(place), row.cell.RowIndex};
    PointAt({Spot::LeftPile, cell});
    view.Teach(TaughtMove::TakeFromLeft);
    co_await Until([&rack] { return rack.GetPulledTileFromLeft() != nullptr; });
    co_await NextFrame();
    co_await LayOut(row);
}

Task<void> Lesson::LetGiveBack() {
    PointAt({Spot::GiveBack});
    view.Teach(TaughtMove::GiveBack);
    co_await Until([this] { return table->GetPlayerRack()->MayDraw(); });
    view.Teach(TaughtMove::None);
    co_await Delay(hostessMoves);
}

Task<void> Lesson::LetPress(TaughtMove button, Spot spot, const char* played) {
    PointAt({spot});
    view.Teach(button);
    co_await Until([this, played] { return !Held(played); });
    view.Teach(TaughtMove::None);
    PointAt({});
    co_await Delay(lookAtIt);
}

Task<void> Lesson::LetJoin(const char* gained, Row row) {
    PointAt({Spot::Join});
    view.Teach(TaughtMove::Join);
    co_await Until([this, gained] { return Held(gained) != nullptr; });
    co_await LayOut(row);
}

Task<void> Lesson::LetThrow(const char* tile, int32_t openNumber) {
    PointAt({CellOf(tile), Spot::RightPile});
    view.Teach(TaughtMove::Discard, Held(tile));
    co_await Until([this] { return table->GetPlayerRack()->HasThrown(); });
    view.Teach(TaughtMove::None);
    PointAt({});
    co_await Throw(Seat::Player, tile, openNumber);
}

Task<void> Lesson::LetFinish(const char* tile) {
    PointAt({CellOf(tile), Spot::Indicator});
    view.Teach(TaughtMove::Finish, Held(tile));
    co_await Until([this] { return table->GetPlayerRack()->HasThrown(); });
    view.Teach(TaughtMove::None);
    PointAt({});
    co_await Throw(Seat::Player, tile);
}

// --- The other players' moves

Task<void> Lesson::Draw(Seat who, int32_t left) {
    table->Draw({{}, IdOf(who), left, DrawFrom::Pool, -1, -1});
    co_await Delay(tileMoves);
}

// Lays the sets down in rows that are still free.
void Lesson::Open(Seat who, const std::vector<const char*>& sets) {
    OpenSetResponse opened{{}, IdOf(who), {}};
    TileGrid grid = table->GetGrid();
    for (const char* names : sets) {
        const int32_t indicator = table->GetIndicator();
        const auto set = std::make_shared<TileSet>(TilesOf(QString(names).split(' '), indicator, &Lesson::IdOf),
                                                   indicator, table->GetRules().BasePenalty);
        if (!grid.TryToInsertSet(set))
            throw std::logic_error("Given tile set could not be opened!");
        const GridIndex cell = *grid.FindSet(set);
        Line line{.Column = cell.Index.ColumnIndex};
        line.SetRow(cell.GridListIndex * BoardRows::RunRows + cell.Index.RowIndex);
        for (const TilePtr& tile : set->GetTiles())
            line.TileIDs.push_back(tile->Id);
        opened.Lines.push_back(line);
    }
    table->Open(opened);
}

Task<void> Lesson::Throw(Seat who, const char* tile, int32_t openNumber) {
    const Seat next = Seat((static_cast<int>(who) + 1) % 4);
    table->Throw({{}, turnTime, IdOf(who), IdOf(next), IdOf(QString(tile)), 21, 0, openNumber});
    table->FindRack(IdOf(next))->Timer().Pause(true);
    AudioManager::PlaySfx(SoundType::TileTick);
    co_await Delay(tileMoves);
}

void Lesson::BeginTurn() { AudioManager::PlaySfx(SoundType::MyTurn); }
