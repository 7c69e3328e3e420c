#pragma once

#include "game/messages/MessageCodes.h"
#include "standin/game/Session.h"

// What a player's game asks the game server for, each request as a whole: "JoinTableRequest {…}". What it asks for by
// itself, again and again, is left out.
class HeardRequests {
public:
    explicit HeardRequests(Session& session) {
        session.socket.received.Subscribe(_lifetime, [this](const Envelope& request) {
            constexpr std::array byItself{PingRequest::Code, LobbyUpdateRequest::Code, RoomTablesUpdateRequest::Code};
            if (std::ranges::find(byItself, request.Code) == byItself.end())
                _texts += QString::fromUtf8(MessageKind::RequestText(request));
        });
    }

    QStringList Take() { return std::exchange(_texts, {}); }

private:
    QStringList _texts;
    Lifetime _lifetime;
};
