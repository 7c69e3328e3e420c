#pragma once

#include "game/model/TableRecords.h"
#include "game/protocol/TurnMessages.h"
#include "game/table/TileSet.h"

#include <QStringList>

// What the table model tells those who show it. These here show nothing, so a whole game runs without a window.

struct INotificationAlert {
    virtual ~INotificationAlert() = default;
    virtual void TriggerAlert(InGameNotification, const QStringList& /* values in its text */) {}
};

struct ITileGridView {
    virtual ~ITileGridView() = default;
    virtual void SetGameData(const GameData&) {}
    virtual void OnTilesCreatedAt(const std::vector<TilePtr>&, int32_t /* grid list */) {} // on a resume
    virtual void OnItemIndexUpdatedAt(const TilePtr&, int32_t /* grid list */, Index2D) {}
    virtual void OnMinScoreToOpenUpdated(int32_t /* grid list */, int32_t) {}
    virtual void Reset() {}
};

// A seat and the hand behind it.
struct IRackView {
    virtual ~IRackView() = default;
    virtual void SetGameData(const GameData&) {}
    virtual void OnPlayerJoined(const Player&) {}
    virtual void OnPlayerLeft() {}
    virtual void OnUserInfoUpdated(int64_t /* chips */, int64_t /* tickets */, int32_t /* level */) {}
    virtual void OnGameStarted() {}
    virtual void OnRoundOver() {}
    virtual void OnGameResult() {}
    virtual void OnExpandGameProfileViews() {}

    virtual void OnTimerStarted() {}
    virtual void OnTimerUpdated(float /* what is left, from 1 to 0 */) {}
    virtual void OnTimerEnded() {}

    virtual void OnTilePushedToStackPile(const TilePtr&) {}
    virtual void OnTilesInsertedToGridAt(const TileSetPtr&, int32_t /* grid list */) {}
    virtual void OnTileJoinedToGrid(const TilePtr&, GridIndex, const TilePtr& /* okey that it replaced */) {}
    virtual void OnPenaltyUpdated(int32_t) {}
    virtual void OnPlayerScoreUpdated(int32_t) {}
    virtual void Reset() {}
};

// The local player's own hand.
struct IPlayerRackView : IRackView {
    virtual void OnTilesAdded(const std::vector<TilePtr>&) {}
    virtual void OnTileDrawn(const TilePtr&) {} // the server has named the tile that was drawn
    virtual void SetLastPulledTile(const TilePtr&) {}
    virtual void FreezeInteraction() {}
    virtual void UnfreezeInteraction() {}

    // Tiles taken back from the board, and those that return to their cells for it.
    virtual void OnMoveRemainingTilesAfterRecalled(const TilePtr&) {}
    virtual void OnTilesRecalledFromGrid(const TileSetPtr&, int32_t /* grid list */) {}
    virtual void OnTileJoinRecalledFromGrid(const TilePtr&, const TilePtr& /* okey */, GridIndex) {}

    virtual void OnScoreUpdated(int32_t, bool /* as a penalty */) {}
    virtual void CheckJoinableTiles() {}
    virtual void SetOpenRunButtonEnable(bool) {}
    virtual void SetRecallButtonEnabled(bool) {}
    virtual void SetJoinTileButtonEnable(bool) {}
    virtual void OnLastSeconds(bool /* they run */) {}

    // Tournaments: a tile that does not count towards the opening.
    virtual void SetInvalidTile(const TilePtr&, bool) {}
    virtual void ShowInfoBubble() {}
};

struct IStackPileView {
    virtual ~IStackPileView() = default;
    virtual void OnTilePushedFromRack(const TilePtr&) {}
    virtual void OnTilePushedToRack(const TilePtr&) {}
    virtual void OnTilePulledFromRack(const TilePtr&) {}
    virtual void OnFilled(const std::vector<TilePtr>& /* the top one last */) {}
    virtual void OnTurnChanged(bool /* to the local player */) {}
    virtual void Reset() {}
};

// The pile from which the local player draws.
struct IPlayerStackPileView : IStackPileView {
    virtual void OnPullAvailable(const TilePtr&) {}
    virtual void OnPullNotAvailable() {}
};

struct IPoolPileView {
    virtual ~IPoolPileView() = default;
    virtual void OnTopTileUpdated(const TilePtr&) {}
    virtual void OnTilePushedToRack(const TilePtr&, int32_t /* place from the bottom */) {}
    virtual void OnTileCountChanged(int32_t, bool /* show it even when there are many */) {}
    virtual void Reset() {}
};

struct ITableInfoView {
    virtual ~ITableInfoView() = default;
    virtual void SetupTableInfo(const GameData&, int64_t /* password of a social table, or 0 */) {}
    virtual void UpdatePlayedRound(int32_t) {}
    virtual void SetIndicator(int32_t) {}
    virtual void UpdatePasswordVisibility(bool) {}
    virtual void UpdateShareButtonVisibility(bool) {}
};

// By place: bottom, right, top, left. Without a view a part of the table is silent.
struct TableViews {
    IPlayerRackView* Hand = nullptr;
    std::array<IRackView*, 4> Racks{};        // the first one only where somebody watches
    IPlayerStackPileView* LeftPile = nullptr; // from which the player draws
    std::array<IStackPileView*, 4> Piles{};   // by who throws onto it; the last one only where somebody watches
    IPoolPileView* Pool = nullptr;
    ITileGridView* Grid = nullptr;
    ITableInfoView* Info = nullptr;
    INotificationAlert* Alert = nullptr;

    template <class View> static View& OrSilent(View* view) {
        static View silent;
        return view ? *view : silent;
    }
};
