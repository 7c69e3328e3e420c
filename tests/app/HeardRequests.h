#pragma once

#include "app/Application.h"
#include "game/messages/MessageCodes.h"
#include "support/Frames.h"

// What a player's game asks the game server for, each request as a whole: "JoinTableRequest {…}". What it asks for by
// itself, again and again, is left out. Where the text keeps something private, as it does for the log, the bare values
// follow. Made anew after each login.
class HeardRequests {
public:
    explicit HeardRequests(Application& application) {
        Session& session = *application.standin.games.FindSession(application.client.user.UserId.toLongLong());
        session.socket.received.Subscribe(_lifetime, [this](const Envelope& request) {
            constexpr std::array byItself{PingRequest::Code, LobbyUpdateRequest::Code, RoomTablesUpdateRequest::Code};
            if (std::ranges::find(byItself, request.Code) != byItself.end())
                return;
            const QByteArray text = MessageKind::RequestText(request);
            const bool isWhole = !text.contains(" letters\"") && !text.contains("[Redacted]");
            _texts += QString::fromUtf8(isWhole ? text : text + ' ' + request.Json());
        });
    }

    QStringList Take() { // since the last call
        Frame();
        return std::exchange(_texts, {});
    }

private:
    QStringList _texts;
    Lifetime _lifetime;
};
