#pragma once

#include "standin/Desk.h"

// What the web service sells: chips, tickets and the social package.
class StoreDesk : public Desk {
public:
    explicit StoreDesk(GameServer& server);
};
