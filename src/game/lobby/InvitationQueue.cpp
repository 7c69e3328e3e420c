#include "game/lobby/InvitationQueue.h"

#include "game/foundation/Logger.h"

namespace {

constexpr size_t seatCount = 4;

} // namespace

InvitationQueue::InvitationQueue(GameService& game) {
    game.On<LoginResponse>(lifetime, [this](const LoginResponse& login) {
        if (login.Success())
            _addedSinceLogin = 0;
    });
}

void InvitationQueue::Add(InvitationIncomingResponse invitation) {
    if (invitation.Players.empty())
        return Logger::Warn("[InvitationQueue]::Add an invitation by nobody");
    if (_addedSinceLogin >= MaxPopupSessionCount)
        return;
    ++_addedSinceLogin;
    _waiting.push_back(std::move(invitation));
}

std::optional<InvitationIncomingResponse> InvitationQueue::Take() {
    if (_waiting.empty())
        return {};
    std::optional next = std::move(_waiting.front());
    _waiting.pop_front();
    return next;
}

JoinVoiceBasicRequestModel InvitationQueue::SeatRequestOf(const InvitationIncomingResponse& invitation) {
    TableStatus table = TableStatus::Of(invitation.GameData);
    for (const Player& player : invitation.Players)
        table.Users.push_back({player.UserId, player.Name, player.IsOwner});
    table.Users.resize(seatCount);
    return {EJoinRequestDirectory::lobby, false, table, invitation.Players.front().IsOwner};
}
