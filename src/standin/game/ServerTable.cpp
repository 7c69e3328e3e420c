#include "standin/game/ServerTable.h"

#include "game/foundation/Logger.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/LobbyMessages.h"
#include "game/messages/RiskyMessages.h"
#include "game/messages/ServiceMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "standin/game/ComputerPlayer.h"

#include <algorithm>

namespace {

// A game that was won as a gift has no stake.
int64_t StakeOf(const TableOptions& options) { return options.IsGift() ? 0 : options.Bet; }

constexpr int32_t mostMissedTurns = 3;
constexpr auto watchersTime = 8s;    // to take a free seat before a companion does
constexpr auto companionsBreak = 7s; // between two games: only one player has a result to read
constexpr auto risksBreak = 10s;     // the result comes when the stake has stopped rising
constexpr int64_t winnersExperience = 120;
constexpr int64_t losersExperience = 40;
constexpr int32_t extraWait = 5;  // seconds, which the countdown of a tournament takes off again
constexpr auto resultTime = 1min; // of a tournament: nobody plays on there

ServerGameType ToServerType(GameType mode) {
    switch (mode) {
    case GameType::Risky:
        return ServerGameType::Risky;
    case GameType::Vorid51:
        return ServerGameType::Vorid51;
    case GameType::Tournament:
        return ServerGameType::Tournament;
    case GameType::Social:
        return ServerGameType::Social;
    default:
        return ServerGameType::Default;
    }
}

const char* KeyOf(LeaveTableReason reason) {
    constexpr std::array keys{"UNKNOWN",      "CLIENT_REQUEST", "PLAY_TIMEOUT", "FREEZE", "INSUFFICIENT_CHIPS",
                              "TABLE_CLOSED", "OWNER_LEFT"};
    return keys.at(static_cast<size_t>(reason));
}

float ToSeconds(std::chrono::milliseconds time) { return static_cast<float>(time.count()) / 1000; }

Player ToWatcher(const Account& account) {
    return {.Position = -1,
            .UserId = account.UserId(),
            .Name = account.Name,
            .Chips = account.Chips,
            .Level = account.Level,
            .Status = account.Status,
            .FrameId = account.FrameId,
            .Xid = account.Xid()};
}

int64_t ExperienceOf(bool isWinner) { return isWinner ? winnersExperience : losersExperience; }

} // namespace

ServerTable::ServerTable(int64_t id, const TableOptions& options, AccountStore& accounts,
                         const StandinSettings& settings, std::mt19937& random)
    : _id(id),
      _options(options),
      _accounts(accounts),
      _settings(settings),
      _random(random),
      _seats(options.PlayerCount) {}

// --- Seats

bool ServerTable::HasFreeSeat() const { return std::ranges::any_of(_seats, &Seat::IsFree); }

bool ServerTable::IsAbandoned() const {
    return _watchers.empty()
           && std::ranges::none_of(_seats, [](const Seat& seat) { return !seat.IsFree() && !seat.isComputer; });
}

ServerTable::Seat* ServerTable::FindSeat(const Session& session) {
    const auto found = std::ranges::find(_seats, &session, &Seat::session);
    return found == _seats.end() ? nullptr : &*found;
}

bool ServerTable::IsPlaying(const Session& session) const {
    return _phase == Phase::Playing && std::ranges::find(_seats, &session, &Seat::session) != _seats.end();
}

GameData ServerTable::ToGameData() const {
    return {_id,          _options.Bet,       _options.Help,       _options.Inc, _options.Team, _options.MaxRound,
            _roundNumber, _options.VoiceChat, _options.PlayerCount};
}

std::vector<Player> ServerTable::Players() const {
    std::vector<Player> players;
    for (const Seat& seat : _seats) {
        if (!seat.IsFree())
            players.push_back(seat.player);
    }
    return players;
}

TableStatus ServerTable::Status() const {
    TableStatus status = TableStatus::Of(ToGameData());
    for (const Seat& seat : _seats) {
        const auto id = seat.IsFree() ? std::nullopt : std::optional(seat.player.UserId);
        status.Users.push_back({id, seat.player.Name, seat.player.IsOwner});
    }
    return status;
}

void ServerTable::Occupy(Seat& seat, Account& account, Session* session) {
    seat = {};
    seat.account = &account;
    seat.session = session;
    seat.isComputer = !session;
    account.IsSeated = true;
    seat.taken = Undo([&account] { account.IsSeated = false; });
    seat.player = {.Position = IndexOf(seat),
                   .UserId = account.UserId(),
                   .Name = account.Name,
                   .Chips = account.Chips,
                   .Tickets = account.Tickets,
                   .Level = account.Level,
                   .Experience = account.Experience,
                   .UserType = PlayerPlatform::Android,
                   .Status = account.Status,
                   .FrameId = account.FrameId,
                   .Xid = account.Xid(),
                   .IsOwner = account.Id == _options.OwnerId};
}

bool ServerTable::Join(Session& session, int32_t wanted) {
    const auto isFree = [](const Seat& seat) { return seat.IsFree(); };
    const auto seat = wanted >= 0 && wanted < std::ssize(_seats) && _seats[wanted].IsFree()
                          ? _seats.begin() + wanted
                          : std::ranges::find_if(_seats, isFree);
    if (seat == _seats.end() || session.account->Chips < StakeOf(_options))
        return false;
    if (session.table) // nobody is at two
        session.table->Leave(session, LeaveTableReason::ClientRequest);
    Occupy(*seat, *session.account, &session);
    session.table = this;
    TellJoined(session);
    for (Seat& other : _seats) {
        if (other.session && &other != &*seat)
            other.session->Tell(PlayerJoinTableResponse{{}, seat->player.Position, seat->player});
    }
    CheckStart();
    return true;
}

void ServerTable::TellJoined(Session& session) {
    const auto start = static_cast<int32_t>(StartTime().count() / 1000);
    if (_options.Mode == GameType::Tournament) {
        TournamentJoinTableResponse joined;
        joined.GameData = {_id, _options.Help, _options.Inc, _options.Team, _options.MaxRound, _roundNumber};
        joined.TableId = _id;
        joined.ExtraWaitTime = extraWait;
        joined.gameStartDuration = start;
        for (const Player& player : Players()) {
            TournamentPlayer entry{player.Position, player.UserId, player.Name, player.Chips, 1, player.Level};
            if (const Account* account = _seats[player.Position].account)
                entry.TournamentDetail = account->Tournament;
            entry.TournamentDetail.RoomId = _options.RoomId;
            entry.TournamentDetail.BalanceMoney = player.Tickets;
            joined.Players.push_back(entry);
        }
        joined.WinCount = session.account->Tournament.WinCount;
        joined.LossCount = session.account->Tournament.LossCount;
        session.Tell(joined);
    } else if (_options.Mode == GameType::Social) {
        JoinSocialTableResponse joined;
        joined.GameData = {_id,          _options.Password, _options.OwnerId,  _options.Bet, _options.Help,
                           _options.Inc, _options.Team,     _options.MaxRound, _roundNumber, true};
        joined.Players = Players();
        joined.GameStartDuration = start;
        session.Tell(joined);
    } else {
        const auto type = _options.IsGift() ? ServerGameType::WatchAndPlay : ToServerType(_options.Mode);
        JoinTableResponse joined{{}, ToGameData(), Players(), 0, type, start};
        for (const Session* watcher : _watchers)
            joined.Players.push_back(ToWatcher(*watcher->account));
        if (_onlooker)
            joined.Players.push_back(ToWatcher(*_onlooker));
        session.Tell(joined);
    }
}

void ServerTable::Watch(Session& session) {
    if (session.table)
        session.table->Leave(session, LeaveTableReason::ClientRequest);
    TellAll(PlayerJoinTableResponse{{}, 0, ToWatcher(*session.account)}); // the seat's number means nothing here
    _watchers.push_back(&session);
    session.table = this;
    TellJoined(session);
    if (_phase == Phase::Playing) {
        Seat nobody;
        nobody.session = &session;
        nobody.player.Position = -1;
        TellStart(nobody, true);
    }
    CheckStart();
}

void ServerTable::Leave(Session& session, LeaveTableReason reason) {
    Seat* seat = FindSeat(session);
    session.table = nullptr;
    session.Tell(LeaveTableResponse{{}, KeyOf(reason), ToServerType(_options.Mode)});
    if (!seat)
        return StopWatching(session);
    seat->session = nullptr;
    if (_phase == Phase::Playing)
        Replace(*seat);
    else
        Free(*seat);
}

void ServerTable::StopWatching(Session& session) {
    if (std::erase(_watchers, &session) > 0)
        TellAll(PlayerLeftTableResponse{{}, session.account->UserId()});
}

void ServerTable::Free(Seat& seat) {
    const QString userId = seat.player.UserId;
    seat = {};
    TellAll(PlayerLeftTableResponse{{}, userId});
    if (_phase == Phase::Starting)
        _phase = Phase::Waiting;
    CheckStart();
}

// Each computer player has an id of its own at this table.
void ServerTable::Replace(Seat& seat) {
    TellAll(PlayerLeftTableResponse{{}, seat.player.UserId});
    const int32_t index = IndexOf(seat);
    if (seat.account)
        CountLoss(*seat.account);
    seat.account = nullptr;
    seat.taken = {};
    seat.session = nullptr;
    seat.isComputer = true;
    seat.player = {.Position = index, .UserId = QString::number(-1 - index)};
    TellAll(AiJoinTableResponse{{}, seat.player.UserId, index});
    if (_round && !_round->IsOver() && _round->Turn() == index)
        BeginTurn();
}

void ServerTable::OnDisconnected(Session& session) {
    session.table = nullptr;
    Seat* seat = FindSeat(session);
    if (!seat)
        return StopWatching(session);
    seat->session = nullptr; // the player may come back
    if (_phase != Phase::Playing)
        Free(*seat);
}

bool ServerTable::Resume(Session& session) {
    const auto seat = std::ranges::find_if(_seats, [&](const Seat& each) {
        return each.account == session.account && !each.isComputer && !each.IsFree();
    });
    if (seat == _seats.end() || _phase != Phase::Playing)
        return false;
    if (seat->session)
        seat->session->table = nullptr; // the older connection is dead
    seat->session = &session;
    seat->missedTurns = 0;
    session.table = this;
    TellJoined(session);
    if (!_round->IsOver())
        TellStart(*seat, true);
    return true;
}

// Nobody waits alone: companions sit down one after another.
void ServerTable::InviteCompanion(Account* companion) {
    const auto seat = std::ranges::find_if(_seats, &Seat::IsFree);
    if (seat == _seats.end())
        return;
    Occupy(*seat, companion ? *companion : _accounts.FreeCompanion(_random() % 16), nullptr);
    TellAll(PlayerJoinTableResponse{{}, seat->player.Position, seat->player});
    CheckStart();
}

void ServerTable::SetOnlooker(Account* companion) {
    if (_onlooker)
        TellAll(PlayerLeftTableResponse{{}, _onlooker->UserId()});
    _onlooker = companion;
    _onlookerTaken = {};
    if (!companion)
        return;
    companion->IsSeated = true;
    _onlookerTaken = Undo([companion] { companion->IsSeated = false; });
    TellAll(PlayerJoinTableResponse{{}, 0, ToWatcher(*companion)});
}

bool ServerTable::IsByOwner() const {
    constexpr int companionsAtOnce = 2;
    return _settings.DoCompanionsTalk() && (_options.VoiceChat || _options.Mode == GameType::Social)
           && std::ranges::any_of(_seats, [&](const Seat& seat) { return seat.session && seat.player.IsOwner; })
           && std::ranges::count(_seats, true, &Seat::isComputer) >= companionsAtOnce;
}

void ServerTable::Wander() {
    const auto companion = std::ranges::find(_seats, true, &Seat::isComputer);
    if (!IsAbandoned() || _round || _options.VoiceChat) // its owner stays
        return;
    const bool isPopular = _id % 4 == 0; // and full: others can only look on
    if (std::ranges::count_if(_seats, &Seat::IsFree) > (isPopular ? 0 : 1))
        InviteCompanion();
    else if (!isPopular && companion != _seats.end())
        Free(*companion);
}

InvitationIncomingResponse ServerTable::ToInvitation() const { return {{}, ToGameData(), Players()}; }

void ServerTable::CheckStart() {
    if (_phase != Phase::Waiting || IsAbandoned())
        return;
    if (!HasFreeSeat()) {
        _phase = Phase::Starting;
        _next.Start(StartTime(), [this] { StartGame(); });
    } else if (_settings.CompanionTime > 0ms && !IsByOwner()) {
        const bool isOnlyWatched = std::ranges::none_of(_seats, &Seat::session);
        _next.Start(isOnlyWatched ? watchersTime : _settings.CompanionTime, [this] { InviteCompanion(); });
    }
}

// --- A game of some rounds

void ServerTable::StartGame() {
    _phase = Phase::Playing;
    _roundNumber = 0;
    _scores.clear();
    ChooseStarter();
    std::vector<Account*> players;
    for (Seat& seat : _seats) {
        seat.total = 0;
        if (!seat.account)
            continue;
        players.push_back(seat.account);
        if (_options.Mode == GameType::Tournament)
            continue;
        const int64_t before = seat.account->Chips;
        seat.account->Chips -= StakeOf(_options);
        TellBalance(seat, before, static_cast<int32_t>(CurrencyUpdateChangeReason::JoinGameBet), 0);
    }
    gameStarted(players);
    StartRound();
}

bool ServerTable::TryToBid(Seat& seat, int32_t tickets) {
    const bool isOffered = tickets == 0 || std::ranges::find(_options.Bids, tickets) != _options.Bids.end();
    if (!ModeRules::Of(_options.Mode).HasBids || !isOffered || _phase == Phase::Playing
        || seat.account->Tickets < tickets)
        return false;
    seat.bid = tickets;
    return true;
}

void ServerTable::LetCompanionsBid() {
    constexpr uint32_t bidders = 15; // of 100
    for (Seat& seat : _seats) {
        const int32_t bid = _options.Bids.empty() ? 0 : _options.Bids[_random() % _options.Bids.size()];
        if (seat.isComputer && seat.account && seat.account->Tickets >= bid && _random() % 100 < bidders)
            seat.bid = bid;
    }
}

// The highest bidder pays and begins; otherwise the lot decides.
void ServerTable::ChooseStarter() {
    if (ModeRules::Of(_options.Mode).HasBids)
        LetCompanionsBid();
    _starter = static_cast<int32_t>(_random() % _seats.size());
    _firstPlayer.reset();
    const auto best = std::ranges::max_element(_seats, {}, &Seat::bid);
    if (best->account && best->bid > 0) {
        _starter = IndexOf(*best);
        _firstPlayer = GameStartBid{best->account->Id, best->bid};
        best->account->Tickets -= best->bid;
        best->player.Tickets = best->account->Tickets;
        UserInfoUpdateResponse update = best->account->ToUpdate();
        const auto reason =
            _options.Mode == GameType::Tournament ? CurrencyUpdateChangeReason::TournamentBidTicketForFirstPlayer
            : _options.Mode == GameType::Vorid51  ? CurrencyUpdateChangeReason::Rivudovo51BidTicketForFirstPlayer
                                                  : CurrencyUpdateChangeReason::RivudovoBidTicketForFirstPlayer;
        update.CurrencyUpdates = {{CurrencyExtension::AsServerString(CurrencyType::Ticket),
                                   best->account->Tickets + best->bid, best->account->Tickets,
                                   static_cast<int32_t>(reason), "InGame"}};
        TellUpdate(*best->account, update);
    }
    for (Seat& seat : _seats)
        seat.bid = 0;
}

void ServerTable::StartRound() {
    ++_roundNumber;
    ++_lastGameId;
    _round.emplace(RoundSettings{_options.Mode, _options.PlayerCount, _starter, _options.Inc, _options.Team}, _random);
    _starter = (_starter + 1) % _options.PlayerCount;
    for (Seat& seat : _seats)
        TellStart(seat, false);
    for (Session* watcher : _watchers) {
        Seat nobody;
        nobody.session = watcher;
        nobody.player.Position = -1;
        TellStart(nobody, false);
    }
    BeginTurn();
    roundStarted.Raise();
}

void ServerTable::TellStart(Seat& seat, bool isResume) {
    if (!seat.session)
        return;
    GameStartResponse start = StartFor(seat.player.Position);
    if (isResume)
        AddCourse(start, seat.player.Position);
    else if (_roundNumber == 1)
        start.FirstPlayer = _firstPlayer;
    if (_options.Mode != GameType::Tournament)
        return seat.session->Tell(start);
    TournamentGameStartResponse tournament;
    static_cast<GameStart&>(tournament) = start;
    tournament.FirstPlayer = start.FirstPlayer;
    tournament.TurnCount = start.TurnCount;
    seat.session->Tell(tournament);
}

// The round as it is dealt. Spectators have no place and see no hand.
GameStartResponse ServerTable::StartFor(int32_t place) const {
    const Round& round = *_round;
    GameStartResponse start;
    start.Turn = _seats[round.Turn()].player.UserId;
    start.GameId = _lastGameId;
    start.Indicator = round.Indicator();
    start.TotalTurnTime = start.TurnTime = ToSeconds(_settings.TurnTime);
    start.Round = _roundNumber;
    start.PoolPileTopTileId = -1;
    start.PoolPileCount = round.PoolCount();
    start.Scores = _scores;
    start.OpenLimitForRunGrid = round.Grid().GetMinScoreToOpen(TileGrid::RunList);
    start.OpenLimitForPairGrid = round.Rules().HasPairs ? round.Grid().GetMinScoreToOpen(TileGrid::PairList) : 0;
    start.Multiplier = round.Multiplier() - 1;
    start.TurnCount = round.TurnCount();
    if (place >= 0) {
        for (const TilePtr& tile : round.At(place).Hand)
            start.TileIds.push_back(tile->Id);
    }
    return start;
}

// What has happened since, for a player who comes back or begins to watch.
void ServerTable::AddCourse(GameStartResponse& start, int32_t place) const {
    const Round& round = *_round;
    start.TotalTurnTime = ToSeconds(_turnLength);
    start.TurnTime = ToSeconds(TurnRest());
    start.PoolPileTopTileId = 0;
    start.Multiplier = round.Multiplier();
    start.Penalties.emplace();
    start.Lines = round.Lines();
    for (int32_t each = 0; each < _options.PlayerCount; ++each) {
        const RoundSeat& seat = round.At(each);
        start.OpenNumbers.push_back(seat.OpenNumber);
        start.TileCounts.push_back(static_cast<int32_t>(seat.Hand.size()));
        start.Penalties->push_back(seat.Penalty > 0 ? seat.Penalty : -1);
        auto& thrown = start.ThrownTilesIds.emplace_back();
        for (const TilePtr& tile : seat.Discards)
            thrown.push_back(tile->Id);
    }
    start.OpenType = place >= 0 ? round.At(place).Opened : OpenType::None;
    if (place != round.Turn() || !round.HasDrawn())
        return;
    const TilePtr& drawn = round.DrawnTile();
    start.DrawnTileId = drawn ? drawn->Id : -1;
    start.DrawType = !drawn ? DrawType::Drawn : round.IsFromLeft() ? DrawType::FromLeft : DrawType::FromPool;
}

// --- A turn

std::chrono::milliseconds ServerTable::TurnRest() const {
    return std::max(_turnBegin + _turnLength - FrameClock::Instance().Now(), 0ms);
}

void ServerTable::BeginTurn() {
    Seat& seat = _seats[_round->Turn()];
    seat.hasStartedOpening = seat.isPunished = false;
    _turnBegin = FrameClock::Instance().Now();
    _turnLength = _settings.TurnTime;
    if (seat.isComputer)
        _next.Start(_settings.ThinkTime * static_cast<int>(50 + _random() % 100) / 100, [this] { PlayComputer(); });
    else
        _next.Start(_turnLength + _settings.Grace, [this] { ForceTurn(); });
}

void ServerTable::PlayComputer() {
    if (!_round->HasDrawn()) {
        const bool isFromLeft = ComputerPlayer(*_round).WantsFromLeft();
        _round->Draw(isFromLeft ? DrawFrom::LeftPile : DrawFrom::Pool);
        TellDraw(isFromLeft ? DrawFrom::LeftPile : DrawFrom::Pool, -1);
        _next.Start(_settings.ThinkTime, [this] { PlayComputer(); });
        return;
    }
    constexpr uint32_t oversights = 35; // of 100 openings: people need a while to see one
    const auto moves = ComputerPlayer(*_round).PlayTurn(_random() % 100 < oversights);
    if (moves.size() > 1)
        OnOpeningStarted();
    if (moves.empty() || !OnTurnEnded(moves))
        ForceTurn();
}

void ServerTable::ForceTurn() {
    Seat& seat = _seats[_round->Turn()];
    TellAll(TurnTimeOutResponse{{}, seat.player.UserId});
    if (_round->IsFromLeft()) {
        const int32_t tileId = _round->DrawnTile()->Id;
        _round->Draw(DrawFrom::GiveBack);
        TellDraw(DrawFrom::GiveBack, tileId);
    }
    if (!_round->HasDrawn()) {
        _round->Draw(DrawFrom::Pool);
        TellDraw(DrawFrom::Pool, -1);
    }
    OnTurnEnded({Envelope::Of(ThrowTileRequest{_round->ChooseForcedDiscard()->Id})});
    if (seat.isComputer || seat.IsFree() || ++seat.missedTurns < mostMissedTurns)
        return;
    if (seat.session)
        Leave(*seat.session, LeaveTableReason::PlayTimeout);
    else
        Replace(seat);
}

void ServerTable::OnDraw(Session& session, const DrawTileRequest& request) {
    const int32_t tileId = _round->DrawnTile() ? _round->DrawnTile()->Id : -1;
    if (_round->Draw(request.From))
        return TellDraw(request.From, tileId);
    const QString& userId = _seats[_round->Turn()].player.UserId;
    if (request.From == DrawFrom::LeftPile) // the player has it in the hand already
        session.Tell(DrawTileResponse{{}, userId, _round->PoolCount(), DrawFrom::GiveBack, -1, -1});
    else
        Refuse(session, "drew a tile that he may not draw");
}

// Only the player who drew a tile from the pile learns which one it is.
void ServerTable::TellDraw(DrawFrom from, int32_t givenBackId) {
    const int32_t turn = _round->Turn();
    DrawTileResponse drawn{{}, _seats[turn].player.UserId, _round->PoolCount(), from, givenBackId, -1};
    for (int32_t seat = 0; seat < _options.PlayerCount; ++seat) {
        drawn.TileId = seat == turn && _round->DrawnTile() ? _round->DrawnTile()->Id : -1;
        if (_seats[seat].session)
            _seats[seat].session->Tell(drawn);
    }
    drawn.TileId = -1;
    for (Session* watcher : _watchers)
        watcher->Tell(drawn);
}

void ServerTable::OnOpeningStarted() {
    Seat& seat = _seats[_round->Turn()];
    if (!std::exchange(seat.hasStartedOpening, true)) {
        _turnBegin = FrameClock::Instance().Now();
        _turnLength = _settings.OpeningTurnTime;
        if (!seat.isComputer)
            _next.Start(_turnLength + _settings.Grace, [this] { ForceTurn(); });
    }
    TellAll(StartedOpeningResponse{{}, seat.player.UserId, ToSeconds(TurnRest())});
}

bool ServerTable::OnTurnEnded(const std::vector<Envelope>& moves) {
    const int32_t turn = _round->Turn();
    const QString userId = _seats[turn].player.UserId;
    const int32_t openNumberBefore = _round->At(turn).OpenNumber;
    if (!_round->EndTurn(moves))
        return false;
    for (const Envelope& move : moves) {
        if (move.Code == OpenSetRequest::Code) {
            TellAll(OpenSetResponse{{}, userId, RecordCodec<OpenSetRequest>::Unpack(move.Record)->SortedLines});
        } else if (move.Code == JoinTileRequest::Code) {
            const auto join = *RecordCodec<JoinTileRequest>::Unpack(move.Record);
            TellAll(JoinTileResponse{{}, userId, join.TileId, join.ServerRowIndex, join.ColumnIndex});
        } else if (move.Code == SplitTileSetRequest::Code) {
            const auto split = *RecordCodec<SplitTileSetRequest>::Unpack(move.Record);
            TellAll(SplitTileSetResponse{{}, split.TileIds, split.Column, split.NewRow, split.Row});
        }
    }
    for (const Penalty& penalty : _round->TakePenalties())
        TellPenalty(penalty);
    const RoundSeat& hand = _round->At(turn);
    ThrowTileResponse thrown;
    thrown.TurnTime = static_cast<int32_t>(_settings.TurnTime.count() / 1000);
    thrown.PrevPlayerId = userId;
    thrown.NextPlayerId = _round->IsOver() ? "" : _seats[_round->Turn()].player.UserId;
    thrown.TileId = hand.Discards.back()->Id;
    thrown.RackTileCount = static_cast<int32_t>(hand.Hand.size());
    thrown.PoolTileId = _round->PoolCount() > 0 ? 0 : -1;
    thrown.OpenNumber = hand.OpenNumber != openNumberBefore ? hand.OpenNumber : -1;
    TellAll(thrown);
    if (_round->TakeMultiplierChange())
        TellAll(RiskyMultiplierUpdateResponse{{}, userId.toLongLong(), _round->Multiplier(), _round->Multiplier()});
    if (_round->IsOver())
        EndRound();
    else
        BeginTurn();
    return true;
}

void ServerTable::TellPenalty(const Penalty& penalty) {
    TellAll(PlayerPenaltyResponse{{},
                                  _seats[penalty.Seat].player.UserId,
                                  penalty.Amount,
                                  penalty.Reason,
                                  penalty.Other < 0 ? "" : _seats[penalty.Other].player.UserId});
}

// The client asks for it when an opening was not good enough, and again with the discard. It also comes after a turn
// that the server has ended. A player is charged once in a turn.
void ServerTable::OnPenaltyAsked(Seat& seat, PenaltyReason reason) {
    if (!_round || !seat.hasStartedOpening || std::exchange(seat.isPunished, true))
        return;
    const Penalty penalty{IndexOf(seat), _round->Rules().BasePenalty,
                          reason == PenaltyReason::UsingLeftTile ? InGameNotification::OpenedWithLeftTile
                                                                 : InGameNotification::InvalidHandOpened};
    _round->Punish(penalty);
    TellPenalty(penalty);
}

void ServerTable::OnTurnTimeAsked(Session& session) {
    session.Tell(TurnTimeResponse{{},
                                  _seats[_round->Turn()].player.UserId,
                                  static_cast<int32_t>(_turnLength.count() / 1000),
                                  static_cast<int32_t>(TurnRest().count() / 1000)});
}

void ServerTable::Refuse(Session& session, const char* why) {
    Logger::Info(QString("[ServerTable]::Refuse %1 %2").arg(session.account->Name, why));
    session.socket.Socket().abort(); // the player comes back and is told how things are
}

// --- What the players ask for

bool ServerTable::Handle(Session& session, const Envelope& request) {
    return HandleMove(session, request) || HandleWord(session, request) || HandleModerator(session, request);
}

bool ServerTable::HandleMove(Session& session, const Envelope& request) {
    Seat* seat = FindSeat(session);
    const bool isPlaying = _phase == Phase::Playing && _round && !_round->IsOver();
    const bool isOnTurn = isPlaying && seat && IndexOf(*seat) == _round->Turn();
    if (isOnTurn && request.Code != TurnTimeOutRequest::Code) // which the player's clock sends by itself
        seat->missedTurns = 0;
    switch (request.Code) {
    case ThrowTileRequest::Code:
    case Envelope::CompositeCode:
        if (isOnTurn && !OnTurnEnded(request.Code == Envelope::CompositeCode ? request.Inner() : std::vector{request}))
            Refuse(session, "made a move that is not legal");
        return true; // a move that comes after the time is over is dropped
    case DrawTileRequest::Code:
        if (const auto draw = Read<DrawTileRequest>(request); draw && isOnTurn)
            OnDraw(session, *draw);
        return true;
    case StartedOpeningRequest::Code:
        if (isOnTurn && _round->HasDrawn())
            OnOpeningStarted();
        return true;
    case PlayerPenaltyRequest::Code:
        if (const auto penalty = Read<PlayerPenaltyRequest>(request); penalty && seat)
            OnPenaltyAsked(*seat, penalty->Reason);
        return true;
    case TurnTimeOutRequest::Code:
        if (isOnTurn && TurnRest() <= 1s)
            ForceTurn();
        return true;
    case TurnTimeRequest::Code:
        if (isPlaying)
            OnTurnTimeAsked(session);
        return true;
    case RiskyStartBiddingRequest::Code:
        if (const auto bid = Read<RiskyStartBiddingRequest>(request); bid && seat)
            session.Tell(RiskyStartBiddingResponse{{0, !TryToBid(*seat, bid->BitAmount)}});
        return true;
    case TournamentBidRequest::Code:
        if (const auto bid = Read<TournamentBidRequest>(request); bid && seat)
            TryToBid(*seat, bid->Ticket);
        return true;
    default:
        return false;
    }
}

// What the players tell each other beside their words.
bool ServerTable::HandleWord(Session& session, const Envelope& request) {
    const auto microphone = Read<ChangeMicrophoneStateRequest>(request);
    if (!microphone)
        return false;
    if (Seat* seat = FindSeat(session)) {
        seat->player.IsMicrophoneMuted = microphone->IsMuted;
        TellAll(PlayerMicrophoneStateChangedResponse{{}, session.account->Xid(), microphone->IsMuted});
    }
    return true;
}

void ServerTable::GiveGift(const Account& giver, int32_t giftId, const std::vector<QString>& receivers,
                           bool isPermanent) {
    for (Seat& seat : _seats) {
        if (isPermanent && std::ranges::find(receivers, seat.player.UserId) != receivers.end())
            seat.player.Gift = giftId;
    }
    TellAll(ReceiveGiftResponse{{}, giftId, giver.UserId(), receivers});
}

// A moderator sees a player's hand: the player's own client tells it. A companion has none, so the server does.
void ServerTable::ShowHand(Session& moderator, int64_t position) {
    if (!moderator.account->IsAdmin() || position < 0 || position >= std::ssize(_seats))
        return;
    if (Session* player = _seats[position].session) {
        _moderator = &moderator;
        player->Tell(AdminSendUserHandResponse{{}, moderator.account->Id});
    } else if (_round) {
        AdminGetUserHandResponse hand;
        for (const TilePtr& tile : _round->At(static_cast<int32_t>(position)).Hand)
            hand.TileIds.push_back(tile->Id);
        moderator.Tell(hand);
    }
}

bool ServerTable::HandleModerator(Session& session, const Envelope& request) {
    switch (request.Code) {
    case FillUserRequest::Code:
        while (HasFreeSeat())
            InviteCompanion();
        return true;
    case AdminGetUserHandRequest::Code:
        if (const auto wanted = Read<AdminGetUserHandRequest>(request))
            ShowHand(session, wanted->Position);
        return true;
    case AdminSendUserHandRequest::Code: {
        const auto hand = Read<AdminSendUserHandRequest>(request);
        const bool isThere = std::ranges::find(_watchers, _moderator) != _watchers.end()
                             || std::ranges::find(_seats, _moderator, &Seat::session) != _seats.end();
        if (hand && _moderator && isThere)
            _moderator->Tell(AdminGetUserHandResponse{{}, hand->TileIds, {}, hand->CounterValue});
        return true;
    }
    default:
        return false;
    }
}

// --- Ends

RoundOverResponse ServerTable::CountRound() {
    _scores.push_back(_round->Scores());
    for (size_t i = 0; i < _seats.size(); ++i)
        _seats[i].total += _scores.back()[i].Score + _scores.back()[i].Penalty;
    const int32_t finisher = _round->Finisher();
    return {{}, finisher < 0 ? "" : _seats[finisher].player.UserId, _scores.back()};
}

void ServerTable::EndRound() {
    const RoundOverResponse over = CountRound();
    if (_roundNumber == _options.MaxRound)
        return EndGame(over, Winners());
    TellAll(over);
    _next.Start(_settings.RoundBreak, [this] { StartRound(); });
}

void ServerTable::EndAs(std::vector<bool> isWinner) {
    if (_phase != Phase::Playing || !_round || _round->IsOver())
        return;
    for (size_t i = 0; _options.Team && i < isWinner.size(); ++i) {
        const size_t partner = (i + 2) % isWinner.size();
        isWinner[i] = isWinner[partner] = isWinner[i] || isWinner[partner];
    }
    EndGame(CountRound(), std::move(isWinner));
}

std::vector<bool> ServerTable::Winners() const {
    const size_t count = _seats.size();
    const auto totalOf = [&](size_t seat) {
        return _options.Team ? _seats[seat].total + _seats[(seat + 2) % count].total : _seats[seat].total;
    };
    int64_t best = totalOf(0);
    for (size_t i = 1; i < count; ++i)
        best = std::min(best, totalOf(i));
    std::vector<bool> isWinner;
    for (size_t i = 0; i < count; ++i)
        isWinner.push_back(totalOf(i) == best);
    return isWinner;
}

// A tournament needs one winner, or a team.
bool ServerTable::IsDraw(const std::vector<bool>& isWinner) const {
    return _options.Mode == GameType::Tournament && std::ranges::count(isWinner, true) != (_options.Team ? 2 : 1);
}

std::chrono::milliseconds ServerTable::StartTime() const {
    if (_options.Mode != GameType::Tournament)
        return _options.Mode == GameType::Risky ? _settings.StartTime * 7 / 5 : _settings.StartTime;
    return _settings.TournamentStartTime;
}

void ServerTable::EndGame(const RoundOverResponse& lastRound, std::vector<bool> isWinner) {
    _isReplay = IsDraw(isWinner);
    if (_isReplay)
        isWinner.assign(_seats.size(), true);
    PayOut(isWinner, lastRound);
    _phase = Phase::Break;
    for (Seat& seat : _seats) {
        if (!seat.IsFree() && !seat.isComputer && !seat.session)
            Free(seat); // the game is over: nobody comes back to it
    }
    if (_options.Mode == GameType::Tournament && !_isReplay)
        return _next.Start(resultTime, [this] { SendAllOff(); });
    _next.Start(GameBreak(), [this] {
        _phase = Phase::Waiting;
        _round.reset();
        for (Seat& seat : _seats) {
            if (seat.session && seat.account->Chips < StakeOf(_options))
                Leave(*seat.session, LeaveTableReason::InsufficientChips);
            else if (!seat.IsFree() && !seat.account)
                Free(seat);
        }
        CheckStart();
    });
}

void ServerTable::SendAllOff() {
    for (Seat& seat : _seats) {
        if (seat.session)
            Leave(*seat.session, LeaveTableReason::TableClosed);
    }
}

std::chrono::milliseconds ServerTable::GameBreak() const {
    if (ModeRules::Of(_options.Mode).HasMultiplierTiles)
        return std::min<std::chrono::milliseconds>(_settings.GameBreak, risksBreak);
    const auto people = std::ranges::count_if(_seats, [](const Seat& seat) { return seat.session != nullptr; });
    return people > 1 ? _settings.GameBreak : std::min<std::chrono::milliseconds>(_settings.GameBreak, companionsBreak);
}

std::vector<int64_t> SharePot(const std::vector<bool>& isWinner, const std::vector<int64_t>& chips, int64_t stake,
                              int64_t multiplier, int32_t tableShare) {
    int64_t pot = stake * std::ssize(isWinner);
    std::vector<int64_t> changes(isWinner.size());
    for (size_t i = 0; i < isWinner.size(); ++i) {
        const int64_t more = isWinner[i] ? 0 : std::min((multiplier - 1) * stake, chips[i]);
        changes[i] = -more;
        pot += more;
    }
    const int64_t won = pot * (100 - tableShare) / 100 / std::ranges::count(isWinner, true);
    for (size_t i = 0; i < isWinner.size(); ++i) {
        if (isWinner[i])
            changes[i] = won;
    }
    return changes;
}

// The balances first: the players see them move before the result.
void ServerTable::PayOut(const std::vector<bool>& isWinner, const RoundOverResponse& lastRound) {
    std::vector<int64_t> chips;
    for (const Seat& seat : _seats)
        chips.push_back(seat.account ? seat.account->Chips : 0);
    const int64_t stake = _options.Mode == GameType::Tournament ? 0 : _options.Bet;
    const int64_t multiplier = _round->Rules().HasMultiplierTiles ? _round->Multiplier() : 1;
    const std::vector<int64_t> changes = SharePot(isWinner, chips, stake, multiplier, _options.CommissionRate);
    const auto pause = _isReplay ? GameBreak() : std::max(GameBreak(), StartTime());
    const auto breakSeconds = static_cast<int32_t>(pause.count() / 1000);
    GameResultResponse result{{}, breakSeconds};
    TournamentGameResultResponse tournament{{}, breakSeconds};
    std::vector<std::pair<int64_t, int64_t>> balances; // before, and what a new level brought
    for (size_t i = 0; i < _seats.size(); ++i) {
        const Seat& seat = _seats[i];
        balances.emplace_back(chips[i],
                              seat.account && !_isReplay ? Settle(*seat.account, isWinner[i], changes[i]) : 0);
        const int64_t won = isWinner[i] ? changes[i] : changes[i] - StakeOf(_options);
        result.Players.push_back({seat.player.UserId, seat.player.Name, seat.account ? seat.account->Chips : 0,
                                  seat.player.Tickets, seat.player.Level, isWinner[i], won,
                                  static_cast<int32_t>(ExperienceOf(isWinner[i])), static_cast<int32_t>(seat.total),
                                  static_cast<int32_t>(multiplier)});
        tournament.Players.push_back(TournamentResultOf(seat, isWinner[i]));
    }
    gameOver(result.Players);
    for (size_t i = 0; i < _seats.size(); ++i)
        TellBalance(_seats[i], balances[i].first, static_cast<int32_t>(CurrencyUpdateChangeReason::GameWin),
                    balances[i].second);
    TellAll(lastRound);
    if (_options.Mode == GameType::Tournament)
        TellAll(tournament);
    else
        TellAll(result);
    _accounts.Save();
}

// Returns what a new level brought.
int64_t ServerTable::Settle(Account& account, bool isWinner, int64_t change) const {
    account.Chips += change;
    ++account.Games;
    account.Wins += isWinner;
    if (!isWinner) {
        CountLoss(account);
    } else if (_options.Mode == GameType::Tournament && !account.IsCompanion()) {
        ++account.Tournament.WinCount;
        account.Tournament.RetryCount = 0; // each stage has its own prices
    }
    return account.AddExperience(ExperienceOf(isWinner));
}

// Companions have no run of their own.
void ServerTable::CountLoss(Account& account) const {
    if (_options.Mode == GameType::Tournament && !account.IsCompanion())
        ++account.Tournament.LossCount;
}

TournamentGameResultPlayer ServerTable::TournamentResultOf(const Seat& seat, bool isWinner) const {
    TournamentGameResultPlayer row{seat.player.UserId, seat.player.Name, seat.account ? seat.account->Chips : 0};
    row.Level = seat.player.Level;
    row.IsWinner = isWinner;
    if (seat.account && _options.Mode == GameType::Tournament)
        row.TournamentInfo = seat.account->Tournament;
    row.WinCount = row.TournamentInfo.WinCount;
    row.LossCount = row.TournamentInfo.LossCount;
    row.Score = static_cast<int32_t>(seat.total);
    row.WonExperience = _isReplay ? 0 : static_cast<int32_t>(ExperienceOf(isWinner));
    return row;
}

void ServerTable::TellBalance(Seat& seat, int64_t before, int32_t reason, int64_t levelReward) {
    if (!seat.account)
        return;
    const Account& account = *seat.account;
    seat.player.Chips = account.Chips;
    seat.player.Level = account.Level;
    UserInfoUpdateResponse update = account.ToUpdate();
    update.levelReward = levelReward;
    if (before != account.Chips)
        update.CurrencyUpdates = {{"chip", before, account.Chips, reason, "InGame"}};
    TellUpdate(account, update);
}

void ServerTable::TellUpdate(const Account& account, const UserInfoUpdateResponse& update) {
    if (_options.Mode == GameType::Tournament)
        TellAll(account.InTournament(update));
    else
        TellAll(update);
}
