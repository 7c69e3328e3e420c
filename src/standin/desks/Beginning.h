#pragma once

#include "standin/Desk.h"

// How the player of this run begins, to try out what others reach in weeks: `--player level:8,chips:500000`.
class Beginning : public Desk {
public:
    using Desk::Desk;

    static std::vector<DeskWord> Words();

    void OnWebLogin(Account& account, JsonObject& answer) override;

private:
    bool _hasBegun = false; // what the player wins or loses from then on is kept
};
