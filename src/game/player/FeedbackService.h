#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/web/WebService.h"

struct DeviceInfo;
struct FeedbackResponse;

// What a player writes to support.
struct Feedback {
    QString Email;
    QString Message;
    QByteArray Screenshot;    // as JPEG, if there is one
    bool IsAnonymous = false; // nobody is logged in
};

// Brings letters to support, and the client's log with them. The game server may ask for the log, too, without a
// question to the player.
class FeedbackService {
public:
    using Screenshot = std::function<QByteArray()>; // as JPEG

    FeedbackService(GameService& game, WebService& web, const DeviceInfo& device, Screenshot takeScreenshot);

    Task<bool> Send(Feedback feedback); // true when the letter has arrived, whatever became of the log
    Event<bool> sent;                   // the same, for others

private:
    Task<void> SendGameLog(QString uniqueId, QByteArray screenshot);
    Task<void> Upload(FeedbackResponse where, QString name, QString message, QByteArray screenshot);
    WebFields FieldsWith(WebFields fields) const;

    GameService& _game;
    WebService& _web;
    const DeviceInfo& _device;
    Screenshot _takeScreenshot;

public:
    Lifetime lifetime;
};
