#pragma once

#include "game/messages/GameMessage.h"
#include <vector>

// Says that the client is still there. Anything from the server says the same of the server.
struct PingRequest {
    static constexpr int32_t Code = 1998;

    FIELDS()
};

struct PingResponse : GameResponse {
    static constexpr int32_t Code = 1998;

    FIELDS_AFTER(GameResponse)
};

// The server goes down for maintenance. Nothing is sent after it.
struct GameNotificationResponse : GameResponse {
    static constexpr int32_t Code = 1983;

    QString Message;

    FIELDS_AFTER(GameResponse, Message)
};
