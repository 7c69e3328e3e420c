#pragma once

#include "game/messages/TournamentMessages.h"
#include "screens/table/TableScene.h"

#include <deque>

// At a tournament those who play alone tell each other no words, only faces: one at a time above each seat, and none
// appears while the player is on turn.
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
    std::array<Seat, 4> _seats; // from the bottom on
    std::optional<std::chrono::milliseconds> _lastSent;

public:
    Lifetime lifetime;
};
