#pragma once

#include "game/Client.h"
#include "screens/table/NotificationAlert.h"
#include "screens/tutorial/LessonGuide.h"

enum class Seat { Player, Right, Top, Left };

// A game that the hostess plays with the player. The lesson is the table's referee: nothing reaches a server, and the
// lesson also plays for the others. A page reads like what happens on it. It looks at the table in each frame, so it
// misses nothing that the player has done early.
//
// Tiles are named by colour and number: "y3", and "y3'" for the same one of the second deck. Colours are r, b, k and y.
class Lesson : private IReferee {
public:
    Lesson(Client& client, TableView& view, LessonGuide& guide, GameType mode, bool isFirstTime);

    virtual Task<void> Teach() = 0;

protected:
    struct Row {
        const char* tiles; // names of neighbouring tiles
        Index2D cell;      // of the first tile
    };

    // Begins the game with all players, in the middle of somebody's turn. Ends when the tiles lie in the hand.
    Task<void> Deal(const char* okey, std::vector<Row> hand, Seat turn);

    // The hostess speaks. `Read` waits for the player's answer.
    Task<void> Say(const char* text, HostessPosition position, HostessState state = HostessState::Happy);
    Task<void> Read(const char* text, HostessPosition position, HostessState state = HostessState::Happy,
                    const char* answer = "continue");
    Task<void> BeSilent(); // also takes the lights away, but not the dark

    // Lights these tiles from now on, wherever they lie.
    void Light(const QString& tiles, std::vector<Spot> spots = {});
    void Lighten(); // lights the whole table

    // Each waits for a move of the player, and ends when the finger has let go.
    Task<void> LetDraw(const char* tile, Row row, int32_t left); // then the hand lies like `row`
    Task<void> LetTake(const char* tile, Row row);               // takes the tile from the left
    Task<void> LetGiveBack();
    Task<void> LetPress(TaughtMove button, Spot spot, const char* played); // until the tile `played` has left the hand
    Task<void> LetJoin(const char* gained, Row row);                       // until the okey `gained` is in the hand
    Task<void> LetThrow(const char* tile, int32_t openNumber = -1);        // then the player on the right is on turn
    Task<void> LetFinish(const char* tile);

    // Moves of the other players.
    Task<void> Draw(Seat who, int32_t left);
    void Open(Seat who, const std::vector<const char*>& sets);
    Task<void> Throw(Seat who, const char* tile, int32_t openNumber = -1);
    void BeginTurn(); // tells the player that it is the player's turn

    Task<void> Until(std::function<bool()> isSo);
    TilePtr Held(const char* tile) const; // in the player's hand, or nullptr
    static int32_t IdOf(const QString& tile);
    QString IdOf(Seat who) const;

    Client& client;
    TableView& view;
    LessonGuide& guide;
    const bool isFirstTime;
    const std::shared_ptr<Table> table;

private:
    void UpdateGuide();
    QVariantList FindLit() const;
    using Aim = std::variant<Spot, Index2D>; // a spot, or a cell of the rack
    void PointAt(std::vector<Aim> aims) { _aims = std::move(aims); }
    QVariantList FindAims() const;
    Task<void> LayOut(Row row);
    std::vector<std::pair<TilePtr, Index2D>> PlacesOf(Row row) const;
    Index2D CellOf(const char* tile) const; // of a tile in the hand

    // Ignored, because the pages look at the table instead.
    void OnTileDrawn(DrawFrom) override {}
    void OnStartedOpening() override {}
    void OnTileThrown(const TilePtr&, const std::vector<GridCommand>&) override {}
    void OnInvalidHandOpened(PenaltyReason, const TilePtr&) override {}
    void OnTurnTimeOut() override {}

    const Player _player;
    std::vector<int32_t> _litTiles;
    std::vector<Spot> _litSpots;
    std::vector<Aim> _aims; // where the pointing hand shows the move

public:
    Lifetime lifetime;
};
