#pragma once

#include "standin/Desk.h"

// With videos in the game the menu has a card for the game that one of them brings.
class VideoDesk : public Desk {
public:
    using Desk::Desk;

    static std::vector<DeskWord> Words();

    void OnLogin(Account& account, LoginResponse& answer) override;
};
