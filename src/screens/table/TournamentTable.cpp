#include "screens/table/TournamentTable.h"

#include "engine/kit/Portraits.h"
#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"
#include "game/lobby/TournamentManager.h"
#include "screens/doors/Leisure.h"
#include "screens/doors/TournamentRulesVisit.h"

namespace {

std::optional<TournamentRoomDetail> CopyOf(const TournamentRoomPtr& room) {
    return room ? std::optional(*room) : std::nullopt;
}

} // namespace

TournamentTable::TournamentTable(TableScene scene)
    : _scene(scene),
      _faces(scene),
      _room(CopyOf(scene.client.tournaments.ActiveRoomDetail())) {
    GameService& game = _scene.client.game;
    game.On<TournamentGameStartResponse>(lifetime,
                                         [this](const TournamentGameStartResponse& start) { OnGameStarted(start); });
    game.On<TournamentMaintenanceResponse>(
        lifetime, [this](const TournamentMaintenanceResponse& notice) { OnMaintenance(notice); });
    game.On<LeaveTableResponse>(lifetime, [this](const LeaveTableResponse& left) {
        if (!left.MustConfirm())
            ReportEnd(GameReports::EndOf(left.Reason()));
    });
    _scene.view.On(&TableView::rulesPressed, [this] {
        _scene.screen.Open(_room ? TournamentRulesVisit{_room->Selection()} : TournamentRulesVisit());
    });
    if (_room)
        _scene.view.SetStage(_room->WinCount(), _room->Room().MaxLossCount, _room->LossCount());
}

// --- The first turn

void TournamentTable::Describe(WaitingTable& table) {
    _bid = 0;
    if (!_room)
        return;
    table.Stage = _room->WinCount();
    table.Data.Bet = Reward();
    std::vector<int32_t> bids = _room->Room().BidToBeFirst;
    bids.insert(bids.begin(), 0);
    table.Bids = {std::move(bids), [this] { return _scene.client.user.Unprocessed().Tickets; },
                  [this](int32_t tickets) {
                      Bid(tickets);
                      TaskSource<bool> placed; // the server does not answer bids
                      placed.Set(true);
                      return placed.GetTask();
                  }};
}

// A player who bids nothing is reported with the lowest bid.
void TournamentTable::Bid(int32_t tickets) {
    const auto& bids = _room->Room().BidToBeFirst;
    const int32_t selected = tickets > 0 || bids.empty() ? tickets : bids.front();
    TournamentReports::OnBid(*_room, TournamentEventStartBid::ticket_amount_selected, selected);
    if (tickets == 0)
        return;
    _bid = tickets;
    _scene.client.game.Send(TournamentBidRequest{tickets});
    TournamentReports::OnBid(*_room, TournamentEventStartBid::entered_for_challenge, tickets);
}

void TournamentTable::TellFirstPlayer(const TournamentGameStartResponse& start) const {
    if (!start.FirstPlayer || start.FirstPlayer->UserId == 0)
        return;
    const CurrentUser& user = _scene.client.user;
    if (start.Turn == user.UserId) {
        if (_room)
            TournamentReports::OnFirstTurn(*_room, TournamentEventStartBid::won_first_place, start.FirstPlayer->Ticket,
                                           user);
        return InfoBar::Instance().TriggerMessage(Localization::Localized("bid_won"));
    }
    const auto players = _scene.Players();
    const auto first = std::ranges::find(players, QString::number(start.FirstPlayer->UserId), &Player::UserId);
    if (first == players.end())
        return;
    InfoBar::Instance().TriggerMessage(
        Localization::Localized("bid_lost", {Faces::NameOf(first->UserId, first->Name)}));
    if (_room && _bid > 0)
        TournamentReports::OnFirstTurn(*_room, TournamentEventStartBid::lose_first_place, _bid, user);
}

// --- The game

void TournamentTable::OnGameStarted(const TournamentGameStartResponse& start) {
    _gameId = start.GameId;
    if (_room && start.Round == 1 && !start.IsReconnect())
        TournamentReports::OnTableBegan(*_room, _scene.table.GetGameData(), start.GameId);
    TellFirstPlayer(start);
}

// Only tells the player: the game goes on.
void TournamentTable::OnMaintenance(const TournamentMaintenanceResponse& notice) {
    const QString minutes = QString::number(std::max<int64_t>(notice.RestartTime, 1));
    Leisure::Ask(*this, Question::Error(Localization::Localized("tournament_maintenance", {minutes})), &_scene.screen);
}

GameEndState TournamentTable::EndOf(const GameResultData& result) const {
    return GameReports::EndOf(result, _scene.client.user.UserId, _scene.table.GetGameData().IsTeamGame);
}

void TournamentTable::ReportEnd(GameEndState state) {
    const auto gameId = std::exchange(_gameId, std::nullopt);
    if (_room && gameId)
        TournamentReports::OnTableEnded(*_room, _scene.table.GetGameData(), *gameId, state);
}
