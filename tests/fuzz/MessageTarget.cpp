#include "fuzz/FuzzTarget.h"
#include "game/messages/GameMessages.h"
#include "game/messages/LoginMessages.h"
#include "game/messages/MessageCodes.h"

namespace {

QByteArray Login() {
    LoginResponse login;
    login.Rooms = {{{.RoomId = 1, .RejectRules = {{RejectRuleKind::HighSkill, {1, 2, 3, 4}}}}}};
    login.UserLegal.Text.emplace();
    return Envelope::Of(login).Pack();
}

QByteArray Start() {
    GameStartResponse start;
    start.Lines = {{1, 2, {3, 4, 5}}};
    start.Scores = {{{10, 101}, {-202, 0}}};
    start.Penalties = {1, -1};
    return Envelope::CompositeResponse(1, {Envelope::Of(start)}).Pack();
}

} // namespace

FUZZ_TARGET(Message, Login(), Start(), QByteArray::fromHex("92a43139393890")) {
    const auto message = Envelope::Unpack(input);
    if (!message)
        return;
    message->Json();
    MessageKind::RequestText(*message);
    for (const MessageKind& kind : MessageKind::Responses()) {
        if (const auto record = kind.Read(message->Record))
            kind.Text(record.get());
    }
}
