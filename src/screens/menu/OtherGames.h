#pragma once

#include "game/messages/MenuItemType.h"
#include "game/messages/Rooms.h"

// The maker's other games, as the server advertises them, and the way to their pages in the store.
class OtherGames {
public:
    struct Game {
        QString Name;
        QString Url;
        const char* TrackString;
    };

    void SetLinks(const std::vector<MenuItem>& items);
    const std::vector<Game>& Games() const { return _games; }
    static void Open(const Game& game);

private:
    std::vector<Game> _games;
};
