#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/web/WebService.h"

struct DeviceInfo;

// Sends the client's log to the maker when the game server asks for it, without a question to the player.
class FeedbackService {
public:
    FeedbackService(GameService& game, WebService& web, const DeviceInfo& device);

    std::function<QByteArray()> takeScreenshot; // as JPEG; filled by who has the window

private:
    Task<void> SendGameLog(QString uniqueId, QByteArray screenshot);

    WebService& _web;
    const DeviceInfo& _device;

public:
    Lifetime lifetime;
};
