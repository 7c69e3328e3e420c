#include "standin/desks/FriendsTables.h"

#include "standin/game/GameServer.h"

#include <algorithm>

void FriendsTables::OnLogin(Account&, LoginResponse& answer) {
    answer.MenuItems.push_back(GameServer::MenuItemOf("SOCIAL_ROOM", "Arkadaşlar", {BaseRoom::SocialRoomId}));
}

bool FriendsTables::Handle(Session& session, const Envelope& request) {
    if (const auto joined = Read<JoinFriendRequest>(request)) {
        ServerTable* table = _server.FindTableOf(joined->UserId);
        const bool mayJoin = table && !table->GetRound() && table->HasFreeSeat() && !table->Options().VoiceChat
                             && !table->IsTooDearFor(*session.account);
        session.Tell(JoinFriendResponse{{0, mayJoin ? 0 : 1}, joined->UserId});
        if (mayJoin)
            _server.SitDown(session, table, -1);
    } else if (const auto create = Read<CreateSocialTableRequest>(request)) {
        _server.LeaveTable(session);
        const TableOptions options{.Mode = GameType::Social,
                                   .RoomId = BaseRoom::SocialRoomId,
                                   .Bet = create->Bet,
                                   .Help = create->Help,
                                   .Inc = create->Inc,
                                   .Team = create->Team,
                                   .MaxRound = std::clamp(create->MaxRound, 1, 11),
                                   .Password = static_cast<int64_t>(1000 + _random() % 9000),
                                   .OwnerId = session.account->Id};
        session.Tell(CreateSocialTableResponse{{}, static_cast<int32_t>(options.Password)});
        _server.Open(options).Join(session, 0);
    } else if (const auto enter = Read<JoinSocialTableRequest>(request)) {
        JoinByPassword(session, enter->Password);
    } else {
        return false;
    }
    return true;
}

void FriendsTables::OpenTable() {
    Account& owner = _accounts.FreeCompanion(_random() % 16);
    _server
        .Open({.Mode = GameType::Social,
               .RoomId = BaseRoom::SocialRoomId,
               .Bet = 1'000,
               .Password = OpenCode,
               .OwnerId = owner.Id,
               .IsHouse = true})
        .InviteCompanion(&owner);
}

void FriendsTables::JoinByPassword(Session& session, int64_t password) {
    const auto isOpen = [](const auto& table) {
        return table->Options().Password == OpenCode && !table->GetRound() && table->HasFreeSeat();
    };
    if (password == OpenCode && std::ranges::none_of(_server.Tables(), isOpen))
        OpenTable();
    const auto table =
        std::ranges::find(_server.Tables(), password, [](const auto& each) { return each->Options().Password; });
    const bool isThere = password != 0 && table != _server.Tables().end();
    if (isThere && (*table)->Join(session, -1))
        return;
    const auto reason = !isThere                  ? JoinSocialTableRejectReason::CANNOT_FIND_TABLE
                        : (*table)->HasFreeSeat() ? JoinSocialTableRejectReason::NOT_ENOUGH_CHIPS
                                                  : JoinSocialTableRejectReason::TABLE_IS_FULL;
    JoinSocialTableResponse refusal;
    refusal.ErrorCode = static_cast<int32_t>(reason);
    session.Tell(refusal);
}
