#pragma once

#include "sdk/platform/bridge/NativeObjects.h"
#include "standin/game/GameServer.h"

class PluginCallbackBridge;

// What the player does when the store asks for money.
NAMED_ENUM(Payment, Pay, PayInCash, Decline, Cancel)

struct StoreOffer {
    QString ProductId;
    QString Title;
    QString DisplayPrice; // not the web service's, so that it can be told which one is shown
    double Price = 0;
};

// The store of the platform, as its billing object tells of it. There are no orders but its own, and they lie with the
// accounts.
class SimulatedStore {
public:
    explicit SimulatedStore(GameServer& server) : _server(server) {}

    NativeObjects Objects(PluginCallbackBridge& bridge); // for one client

    // Its sheet. Without a window the player pays at once.
    std::function<Task<Payment>(const StoreOffer& offer)> ask;
    Event<> sheetClosed; // a phone brings the game back to the front

    static StoreOffer OfferFor(const QString& productId); // without an id if there is no such product
    static QString ReceiptOf(const StoreOrder& order);
    static QString SignatureOf(const QString& receipt);

private:
    GameServer& _server;
};
