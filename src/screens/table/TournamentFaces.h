#pragma once

#include "game/messages/TournamentMessages.h"
#include "screens/table/TableScene.h"

#include <deque>

// In tournaments without teams players cannot write to each other; they send faces. One face at a time is shown above
// each seat, and no new one during the player's turn.
class TournamentFaces {
public:
    explicit TournamentFaces(TableScene scene);

private:
    struct Seat {
        std::deque<int32_t> Waiting;
        bool IsShown = false;
        Timer Rest;
    };

    void Send(int32_t face);
    void OnSent(const TournamentEmojiResponse& sent);
    void ShowNext();

    TableScene _scene;
    std::array<Seat, 4> _seats; // by place, from the bottom
    std::optional<std::chrono::milliseconds> _lastSent;

public:
    Lifetime lifetime;
};
