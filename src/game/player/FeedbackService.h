#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/web/WebService.h"

struct DeviceInfo;

// Sends the client's log to the maker when the game server asks for it, without a question to the player.
class FeedbackService {
public:
    using Screenshot = std::function<QByteArray()>; // as JPEG

    FeedbackService(GameService& game, WebService& web, const DeviceInfo& device, Screenshot takeScreenshot);

private:
    Task<void> SendGameLog(QString uniqueId, QByteArray screenshot);

    WebService& _web;
    const DeviceInfo& _device;
    Screenshot _takeScreenshot;

public:
    Lifetime lifetime;
};
