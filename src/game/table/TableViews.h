#pragma once

#include "game/messages/TurnMessages.h"
#include "game/table/Tile.h"

#include <QStringList>

// What the table model tells those who show it. These here show nothing, so a whole game runs without a window.

struct INotificationAlert {
    virtual ~INotificationAlert() = default;
    virtual void TriggerAlert(InGameNotification, const QStringList& /* values in its text */) {}
};

// The local player's hand, as far as it cannot be read from the model at any time.
struct IPlayerRackView {
    virtual ~IPlayerRackView() = default;
    virtual void OnExpandGameProfileViews() {}
    virtual void OnTileDrawn(const TilePtr&) {} // the server has named the tile that was drawn
    virtual void SetLastPulledTile(const TilePtr&) {}
    virtual void FreezeInteraction() {}
    virtual void UnfreezeInteraction() {}

    virtual void OnScoreUpdated(int32_t, bool /* as a penalty */) {}
    virtual void CheckJoinableTiles() {}
    virtual void SetOpenRunButtonEnable(bool) {}
    virtual void SetRecallButtonEnabled(bool) {}
    virtual void SetJoinTileButtonEnable(bool) {}
    virtual void OnLastSeconds(bool /* they run */) {}

    // Tournaments: the tiles that do not count towards the opening.
    virtual void SetInvalidTiles(const std::vector<TilePtr>&) {}
    virtual void ShowInfoBubble() {}

    virtual void Reset() {}
};

struct TableViews {
    IPlayerRackView* Hand = nullptr;
    INotificationAlert* Alert = nullptr;

    template <class View> static View& OrSilent(View* view) {
        static View silent;
        return view ? *view : silent;
    }
};
