#include "screens/mail/GameInvites.h"

#include "engine/kit/Portraits.h"
#include "engine/navigation/SecondTap.h"
#include "game/connection/GameService.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomTexts.h"
#include "game/social/FriendsManager.h"
#include "screens/doors/TableDoor.h"
#include "screens/mail/MailTexts.h"

namespace {

constexpr int32_t withPassword = 1;

QString IdOf(const GameInviteCellModel& invitation) {
    return QString("%1-%2").arg(invitation.TableId).arg(invitation.InvitorUserId);
}

bool IsJoinable(const GameInviteCellModel& invitation) {
    return invitation.JoinStatus == 0 || invitation.JoinStatus == 1; // a seat is free, or the player can watch
}

QString WordsOf(const GameInviteCellModel& invitation) {
    const char* const kind = !invitation.TableStatus.VoiceChat ? "game_invite_simple"
                             : invitation.Type == withPassword ? "game_invite_social_table_password"
                                                               : "game_invite_social_table_no_password";
    constexpr std::array states{"game_invite_join_now", "game_invite_join_now", "game_invite_but_table_is_full",
                                "game_invite_but_table_is_closed"};
    const auto state = static_cast<uint32_t>(invitation.JoinStatus);
    return Localization::Localized(kind) + (state < states.size() ? Localization::Localized(states[state]) : "");
}

} // namespace

GameInvites::GameInvites(Client& client, MailboxView& view, std::chrono::seconds& interval)
    : _client(client),
      _view(view),
      _interval(interval) {
    client.game.On<MailboxGameInviteListResponse>(
        lifetime, [this](const MailboxGameInviteListResponse& answer) { Take(answer); });
    client.profiles.OnChanged.Subscribe(lifetime, [this] { Show(); });
    view.On(&MailboxView::joinPressed, [this](const QString& id) { Join(id); });
    view.On(&MailboxView::invitationDeletePressed, [this](const QString& id) { Delete(id); });
}

Task<bool> GameInvites::Load() {
    _isOpen = true;
    co_await _client.friends.FetchFriendListIfAvailable(); // for the names of the players who invite
    if (!_isOpen)
        co_return false; // meanwhile the player has changed to the letters
    const auto first = _client.game.Ask<MailboxGameInviteListResponse>(MailboxGameInviteListRequest());
    Follow();
    co_return (co_await first).Success();
}

void GameInvites::Leave() {
    _isOpen = false;
    _next.Cancel();
    _invitations.clear();
    _joinable.clear();
}

// The interval counts from request to request, whenever the answer comes.
void GameInvites::Follow() {
    _next.Start(_interval, [this] {
        if (_client.game.IsConnected())
            _client.game.Send(MailboxGameInviteListRequest());
        Follow();
    });
}

void GameInvites::Take(const MailboxGameInviteListResponse& answer) {
    if (!answer.Success() || !_isOpen)
        return;
    _interval = std::chrono::seconds(std::max(answer.RefreshDuration, 1));
    _invitations.clear();
    for (const GameInvite& invite : answer.TableInvites) {
        if (!invite.TableStatus)
            continue;
        GameInviteCellModel each{invite.InviteUnread, invite.InviteTime, invite.InvitorUserId,
                                 invite.InvitorName,  invite.JoinStatus, invite.RoomId,
                                 invite.TableId,      invite.Type,       *invite.TableStatus};
        if (std::ranges::find(_invitations, each.ModelUniqueId(), &GameInviteCellModel::ModelUniqueId)
            != _invitations.end())
            continue;
        if (IsJoinable(each)) {
            each.IsUnread = true;
            _joinable.insert(each.ModelUniqueId());
        } else if (!_joinable.contains(each.ModelUniqueId())) {
            each.IsUnread = false;
        }
        _invitations.push_back(std::move(each));
    }
    std::ranges::sort(_invitations, {},
                      [](const auto& each) { return std::pair(each.InviteTime, each.ModelUniqueId()); });
    Show();
}

void GameInvites::Show() {
    if (!_isOpen)
        return;
    std::vector<InvitationRow> rows;
    for (const GameInviteCellModel& invitation : _invitations) {
        const TableStatus& table = invitation.TableStatus;
        InvitationRow& row = rows.emplace_back();
        row.Number = IdOf(invitation);
        row.UserId = QString::number(invitation.InvitorUserId);
        row.Name = Faces::NameOf(row.UserId, invitation.InvitorName);
        row.Words = WordsOf(invitation);
        row.Age = MailTexts::AgeOf(std::chrono::seconds(invitation.InviteTime));
        row.Sign = !table.VoiceChat ? "" : invitation.Type == withPassword ? "locked" : "voice";
        row.Bet = Formats::ChipFormat(table.Bet);
        row.Settings = RoomTexts::SettingsOf(table).join(" · ");
        row.IsUnread = invitation.IsUnread;
        row.MayJoin = IsJoinable(invitation);
    }
    _view.ShowInvitations(std::move(rows));
}

const GameInviteCellModel* GameInvites::Find(const QString& id) const {
    const auto found = std::ranges::find(_invitations, id, IdOf);
    return found == _invitations.end() ? nullptr : &*found;
}

void GameInvites::Join(const QString& id) {
    const GameInviteCellModel* invitation = Find(id);
    if (!invitation || !IsJoinable(*invitation))
        return;
    Logger::Info(QString("[MailboxController] OnJoinPressed invitorUserId: %1 tableId: %2 roomId: %3")
                     .arg(invitation->InvitorUserId)
                     .arg(invitation->TableId)
                     .arg(invitation->RoomId));
    TableDoor::Instance().AcceptInvitation(*invitation);
}

void GameInvites::Delete(const QString& id) {
    const GameInviteCellModel* invitation = Find(id);
    if (!invitation)
        return;
    Logger::Info(QString("[GameInviteController]::OnDeleteGameInvitePressed UserId: %1, TableId: %2")
                     .arg(invitation->InvitorUserId)
                     .arg(invitation->TableId));
    _client.game.Send(MailboxInboxDeleteTableInviteRequest{invitation->InvitorUserId, invitation->TableId});
    _joinable.erase(invitation->ModelUniqueId());
    std::erase_if(_invitations, [&](const auto& each) { return IdOf(each) == id; });
    Show();
    SecondTap::Instance().KeepOff(); // the next invitation has moved up
    MailTexts::Track(_client, "messagebox_game_invites", "??");
}
