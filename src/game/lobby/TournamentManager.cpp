#include "game/lobby/TournamentManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/lobby/TournamentReports.h"
#include "sdk/core/Saturated.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto lastGameKey = "TournamentLastGameDateKey";
constexpr auto lastPlayerKey = "TournamentLastGamePlayer";
constexpr int64_t wayBack = 600; // seconds

// Which room's restriction counts for all of its kind.
int64_t GoverningRoom(TournamentSelectionType selection) {
    return selection == TournamentSelectionType::SoloInc     ? 35
           : selection == TournamentSelectionType::SoloNoInc ? 27
                                                             : 31;
}

GameEndState StateOf(const TournamentGameResultResponse& result, const QString& userId, bool isTeam) {
    const auto own = std::ranges::find(result.Players, userId, &TournamentGameResultPlayer::UserId);
    if (own == result.Players.end())
        return GameEndState::not_active;
    const auto winners = std::ranges::count_if(result.Players, &TournamentGameResultPlayer::IsWinner);
    return !own->IsWinner ? GameEndState::lose : winners == (isTeam ? 2 : 1) ? GameEndState::win : GameEndState::draw;
}

} // namespace

TournamentManager::TournamentManager(LoginEvents& login, GameService& game, CurrentUser& user, Prefs& prefs)
    : _user(user),
      _prefs(prefs) {
    login.loggedOut.Subscribe(lifetime, [this] {
        _activeRoomId = _boughtTickets = 0;
        _rooms.clear();
        _restrictions.clear();
    });
    const auto listen = [&]<class Message>(void (TournamentManager::*handler)(const Message&)) {
        game.On<Message>(lifetime, [this, handler](const Message& message) { (this->*handler)(message); }, 0);
    };
    listen(&TournamentManager::OnLogin);
    listen(&TournamentManager::OnEntered);
    listen(&TournamentManager::OnJoinedRoom);
    listen(&TournamentManager::OnJoinedTable);
    listen(&TournamentManager::OnGameStarted);
    listen(&TournamentManager::OnGameResult);
    listen(&TournamentManager::OnTableLeft);
    listen(&TournamentManager::OnRetried);
    game.On<TournamentExitResponse>(
        lifetime,
        [this, &game](const TournamentExitResponse& exit) {
            if (game.IsTellingLate()) // the player may be in again
                return;
            ClearReconnectFlag();
            if (exit.Success()) // else the player is still there
                _rooms.clear();
        },
        0);
    game.On<TournamentResetResponse>(
        lifetime,
        [this](const TournamentResetResponse& reset) {
            ClearReconnectFlag();
            if (reset.Success())
                _activeRoomId = 0;
        },
        0);
    game.On<TournamentClaimResponse>(
        lifetime,
        [this](const TournamentClaimResponse& claim) {
            if (claim.Success())
                _activeRoomId = 0;
        },
        0);
}

// --- Who may enter

void TournamentManager::OnLogin(const LoginResponse& login) {
    if (!login.Success())
        return;
    _isGameActive = false; // the server tells anew of a game that still runs
    _activeRoomId = login.User.Tournament ? login.User.Tournament->ActiveRoomId : 0;
    if (login.TournamentJoinRestriction.empty())
        return;
    _restrictions = login.TournamentJoinRestriction;
    _boughtTickets = login.User.BoughtTickets;
}

const TournamentJoinRestriction* TournamentManager::RestrictionOf(TournamentSelectionType selection) const {
    return GetTournament(GoverningRoom(selection));
}

bool TournamentManager::IsLevelThresholdPassed(TournamentSelectionType selection) const {
    const auto* restriction = RestrictionOf(selection);
    return restriction && _user.Level >= restriction->LevelThreshold;
}

bool TournamentManager::IsOpen(TournamentSelectionType selection) const {
    const auto* restriction = RestrictionOf(selection);
    return IsLevelThresholdPassed(selection) || (restriction && _boughtTickets >= restriction->TicketThreshold);
}

void TournamentManager::OnTicketPurchaseSucceeded(int64_t tickets) {
    _boughtTickets = Saturated::Sum(_boughtTickets, tickets);
    OnUpdatedJoinRestriction.Raise();
}

QString TournamentManager::LockMessage(TournamentSelectionType selection) const {
    const auto* restriction = RestrictionOf(selection);
    return restriction ? Localization::Localized("open_at_x_level", {QString::number(restriction->LevelThreshold)})
                       : Localization::Localized("tournament_join_error_general");
}

bool TournamentManager::CanJoin(TournamentSelectionType selection) const {
    return !HasActiveRoom() || !TournamentRoomDetail::IsKnown(_activeRoomId)
           || TournamentRoomDetail::SelectionOf(_activeRoomId) == selection;
}

const TournamentJoinRestriction* TournamentManager::GetTournament(int64_t roomId) const {
    const auto found = std::ranges::find(_restrictions, roomId, &TournamentJoinRestriction::RoomId);
    return found == _restrictions.end() ? nullptr : &*found;
}

const TournamentJoinRestriction* TournamentManager::GetTournamentJoinRestriction(TournamentJoinRoomFeeType fee) const {
    const auto found = std::ranges::find_if(_restrictions, [&](const TournamentJoinRestriction& each) {
        const bool takesSilver = each.ParticipationSilverKeys.has_value();
        const bool takesGold = each.ParticipationGoldKeys.has_value();
        return fee == TournamentJoinRoomFeeType::SilverKey ? takesSilver
               : fee == TournamentJoinRoomFeeType::GoldKey ? takesGold
                                                           : !takesSilver && !takesGold;
    });
    return found == _restrictions.end() ? nullptr : &*found;
}

int64_t TournamentManager::GetTournamentEnterRoomFeeAmount(TournamentJoinRoomFeeType fee, int64_t roomId) const {
    const auto* restriction = GetTournament(roomId);
    if (!restriction)
        return 0;
    switch (fee) {
    case TournamentJoinRoomFeeType::Ticket:
        return restriction->ParticipationFee;
    case TournamentJoinRoomFeeType::SilverKey:
        return restriction->ParticipationSilverKeys.value_or(0);
    case TournamentJoinRoomFeeType::GoldKey:
        return restriction->ParticipationGoldKeys.value_or(0);
    }
    return 0;
}

// --- The rooms

void TournamentManager::OnEntered(const TournamentEnterResponse& entered) {
    if (!entered.Success())
        return;
    _rooms.clear();
    for (const TournamentRoom& room : entered.Rooms) {
        if (TournamentRoomDetail::IsKnown(room.RoomId))
            _rooms.push_back(std::make_shared<TournamentRoomDetail>(room));
        else
            Logger::Warn("[TournamentManager] There is no room " + QString::number(room.RoomId));
    }
    if (entered.User.TournamentDetail)
        SetProgress(*entered.User.TournamentDetail);
}

void TournamentManager::SetRun(const TournamentDetail& run) {
    _activeRoomId = run.RoomId;
    SetProgress(run);
}

void TournamentManager::SetProgress(const TournamentDetail& run) {
    const auto active = ActiveRoomDetail();
    if (!active)
        return;
    active->SetTournamentProgressDetail(run);
    SetWinCount(*active, active->WinCount());
}

TournamentRoomPtr TournamentManager::Find(int64_t roomId) const {
    const auto found = std::ranges::find(_rooms, roomId, [](const auto& room) { return room->RoomId(); });
    return found == _rooms.end() ? nullptr : *found;
}

std::vector<TournamentRoomPtr> TournamentManager::RoomsOf(TournamentSelectionType selection) const {
    std::vector<TournamentRoomPtr> rooms;
    std::ranges::copy_if(_rooms, std::back_inserter(rooms),
                         [&](const auto& room) { return room->Selection() == selection; });
    return rooms;
}

void TournamentManager::OnJoinedRoom(const TournamentJoinRoomResponse& joined) {
    if (!joined.Success())
        return;
    _activeRoomId = joined.RoomId;
    const auto room = ActiveRoomDetail();
    if (!room)
        return;
    room->SetTournamentProgressDetail(joined);
    SetWinCount(*room, room->WinCount());
}

// The card in the menu shows it, too.
void TournamentManager::SetWinCount(TournamentRoomDetail& room, int32_t count) {
    room.SetWinCount(count);
    _user.UpdateTournamentWinCount(room.WinCount());
}

// --- Games

void TournamentManager::OnJoinedTable(const TournamentJoinTableResponse& joined) {
    constexpr std::array errorsWithCounts{3, 4};
    const auto room = ActiveRoomDetail();
    if (joined.Success()) {
        _isLastLossCounted = false;
        SetReconnectFlag();
    } else if (room && std::ranges::find(errorsWithCounts, joined.ErrorCode) != errorsWithCounts.end()) {
        SetWinCount(*room, joined.WinCount);
        room->SetLossCount(joined.LossCount);
    }
}

void TournamentManager::OnGameStarted(const TournamentGameStartResponse& start) {
    const bool isNew = !std::exchange(_isGameActive, true) && !start.IsReconnect();
    _isLastLossCounted = false;
    SetReconnectFlag();
    if (const auto room = ActiveRoomDetail(); room && isNew)
        TournamentReports::OnGameStarted(*room);
}

void TournamentManager::OnGameResult(const TournamentGameResultResponse& result) {
    _isGameActive = false;
    const auto room = ActiveRoomDetail();
    if (!room)
        return;
    const GameEndState state = StateOf(result, _user.UserId, room->Room().Team);
    TournamentReports::OnGameEnded(*room, state); // with the numbers from before it
    const auto own = std::ranges::find(result.Players, _user.UserId, &TournamentGameResultPlayer::UserId);
    if (own == result.Players.end())
        return;
    SetWinCount(*room, own->TournamentInfo.WinCount);
    if (own->TournamentInfo.LossCount != room->LossCount()) {
        Logger::Info("Tournament Record Lost -> GameResult");
        room->SetLossCount(own->TournamentInfo.LossCount);
        _isLastLossCounted = true;
    }
    const bool isDraw = std::ranges::all_of(result.Players, &TournamentGameResultPlayer::IsWinner);
    if (own->IsWinner && !isDraw)
        room->BeginStage();
    else
        room->ShowLastLoss = !own->IsWinner;
}

// A player who leaves a running game has lost it.
void TournamentManager::OnTableLeft(const LeaveTableResponse& left) {
    if (!left.Success() || left.GameTypeInt != ServerGameType::Tournament)
        return;
    ClearReconnectFlag();
    const bool wasGameActive = std::exchange(_isGameActive, false);
    const bool isSentAway = left.Reason() == LeaveTableReason::PlayTimeout && !_isLastLossCounted;
    const auto room = ActiveRoomDetail();
    if (!room || (!wasGameActive && !isSentAway))
        return;
    Logger::Info("Tournament Record Lost -> LeaveTable");
    room->SetLossCount(room->LossCount() + 1);
    room->ShowLastLoss = _isLastLossCounted = true;
    if (wasGameActive)
        TournamentReports::OnGameEnded(*room, GameEndState::leave);
}

void TournamentManager::OnRetried(const TournamentRetryResponse& retry) {
    const auto room = ActiveRoomDetail();
    if (!room || !retry.Success())
        return;
    room->SetRetryCounts(retry.RetryCount, retry.TotalRetryCount);
    room->SetLossCount(room->LossCount() - 1);
}

// --- The way back

// The clock of the wall: it goes on while the client is closed.
void TournamentManager::SetReconnectFlag() {
    _prefs.SetLong(lastGameKey, TimeUtil::CurrentTimestamp());
    _prefs.SetString(lastPlayerKey, _user.UserId);
    _prefs.Save();
}

void TournamentManager::ClearReconnectFlag() {
    if (!_prefs.HasKey(lastGameKey))
        return;
    _prefs.DeleteKey(lastGameKey);
    _prefs.DeleteKey(lastPlayerKey);
    _prefs.Save();
}

bool TournamentManager::LastTournamentGameAvailable() const {
    return TimeUtil::RestOf(_prefs.GetLong(lastGameKey) + wayBack, wayBack) > 0
           && _prefs.GetString(lastPlayerKey) == _user.UserId;
}
