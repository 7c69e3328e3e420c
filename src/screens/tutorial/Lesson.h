#pragma once

#include "game/Client.h"
#include "screens/table/NotificationAlert.h"
#include "screens/tutorial/LessonGuide.h"

enum class Seat { Player, Right, Top, Left };

// A game that the hostess plays with the player. The lesson is the table's referee: nothing reaches a server, and the
// others play as it tells them. A page reads like what happens on it. Whatever a page waits for is looked up on the
// table in each frame, so nothing is missed that the player did early.
//
// Tiles are named by colour and number: "y3", and "y3'" for the one of the second deck. Colours are r, b, k and y.
class Lesson : private IReferee {
public:
    Lesson(Client& client, TableView& view, LessonGuide& guide, GameType mode, bool isFirstTime);

    virtual Task<void> Teach() = 0;

protected:
    struct Row {
        const char* tiles; // side by side
        Index2D cell;      // of the first one
    };

    // The game, and who sits there. Somebody is on turn already. Ends when the tiles lie in the hand.
    Task<void> Deal(const char* okey, std::vector<Row> hand, Seat turn);

    // What the hostess says. `Read` waits for the player's answer.
    Task<void> Say(const char* text, HostessPosition position, HostessState state = HostessState::Happy);
    Task<void> Read(const char* text, HostessPosition position, HostessState state = HostessState::Happy,
                    const char* answer = "continue");
    Task<void> BeSilent(); // and the table is plain again, but for the shade

    // In the light from now on, wherever it lies.
    void Light(const QString& tiles, std::vector<Spot> spots = {});
    void Lighten(); // the whole table

    // The player's moves. Each ends when it is done and the finger has let go.
    Task<void> LetDraw(const char* tile, Row row, int32_t left); // which then lies so, and so many are left
    Task<void> LetTake(const char* tile, Row row);               // from the left
    Task<void> LetGiveBack();
    Task<void> LetPress(TaughtMove button, Spot spot, const char* played); // until this tile has left the hand
    Task<void> LetJoin(const char* gained, Row row);                       // until this okey is in the hand
    Task<void> LetThrow(const char* tile, int32_t openNumber = -1);        // and the turn is the right player's
    Task<void> LetFinish(const char* tile);

    // The others' moves.
    Task<void> Draw(Seat who, int32_t left);
    void Open(Seat who, const std::vector<const char*>& sets);
    Task<void> Throw(Seat who, const char* tile, int32_t openNumber = -1);
    void BeginTurn(); // the player hears that it is his

    Task<void> Until(std::function<bool()> isSo);
    TilePtr Held(const char* tile) const; // in the player's hand, or null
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
    using Aim = std::variant<Spot, Index2D>; // or a cell of the rack
    void PointAt(std::vector<Aim> aims) { _aims = std::move(aims); }
    QVariantList FindAims() const;
    Task<void> LayOut(Row row);
    std::vector<std::pair<TilePtr, Index2D>> PlacesOf(Row row) const;
    Index2D CellOf(const char* tile) const; // in the hand

    // Nobody needs to hear of it: the pages look at the table.
    void OnTileDrawn(DrawFrom) override {}
    void OnStartedOpening() override {}
    void OnTileThrown(const TilePtr&, const std::vector<GridCommand>&) override {}
    void OnInvalidHandOpened(PenaltyReason, const TilePtr&) override {}
    void OnTurnTimeOut() override {}

    const Player _player;
    std::vector<int32_t> _litTiles;
    std::vector<Spot> _litSpots;
    std::vector<Aim> _aims; // of the hand that shows the move

public:
    Lifetime lifetime;
};
