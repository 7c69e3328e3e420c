#include "standin/desks/ExpressTrain.h"

#include "standin/desks/LeagueDesk.h"
#include "standin/game/GameServer.h"

#include <algorithm>

namespace {

constexpr auto usualBettingTime = 15s;
constexpr auto quickBettingTime = 8s;
constexpr auto closedBefore = 3s; // the departure, for those who play by the client's rules
constexpr auto stationTime = 6s;
constexpr auto stepTime = 1s;
constexpr float growth = 1.12F; // with each step
constexpr float longestJourney = 40;
constexpr size_t longestHistory = 20;
constexpr int64_t highestStake = 100'000;
constexpr std::array<int64_t, 4> stakes{1'000, 5'000, 10'000, 25'000};
constexpr int64_t fewestChips = 5'000; // with less nobody may stake
constexpr size_t companionsAboard = 3;
constexpr size_t crowd = 49;
constexpr float farJourney = 13;
constexpr int32_t leastLevel = 7;
constexpr auto timeToClose = 1min;
constexpr const char* leagueAboard = "express";

int64_t ValueOf(const ExpressEventPlayerData& player, float multiplier) {
    const auto hundredths = static_cast<int64_t>(static_cast<double>(multiplier) * 100 + 0.01);
    return player.Bet * hundredths / 100;
}

std::chrono::seconds BettingTime(bool isQuick) { return isQuick ? quickBettingTime : usualBettingTime; }

} // namespace

std::vector<DeskWord> ExpressTrain::Words() {
    return {{"event", "express:open|ending|closed|crowd|far",
             "the night express runs; its season ends in a minute; it puts everybody out after a minute; fifty are on "
             "board; or each journey is long"}};
}

ExpressTrain::ExpressTrain(GameServer& server) : Desk(server) {
    if (Said("event", "express") == "closed")
        _closing.Start(timeToClose, [this] { Close(); });
}

void ExpressTrain::Close() {
    _isClosed = true;
    _next.Cancel();
    _nextStake.Cancel();
    _state = ExpressTrainState::Closed;
    for (const ExpressEventPlayerData& player : _players) { // the stake goes nowhere, also if the connection is lost
        Account* account = _accounts.Find(player.UserId.toLongLong());
        if (account && !account->IsCompanion() && !player.HasWithdrawn)
            _server.Give(*account, player.Bet, CurrencyUpdateChangeReason::ExpressEventWithdrawBet, "Instant");
    }
    _players.clear();
    _companionsExits.clear();
    TellAll(ExpressEventLeaveRoomResponse{{}, true});
    _present.clear();
}

template <class Message> void ExpressTrain::TellAll(const Message& message) {
    for (Session* session : _present)
        session->Tell(message);
}

template <class Response> Response ExpressTrain::Describe(const Session& session) const {
    Response room;
    room.RoomId = 1;
    room.State = _state;
    room.RemainingTimeToNextState = RestSeconds();
    room.SpectatorUsers = _companions;
    for (const Session* each : _present)
        room.SpectatorUsers.push_back({each->account->UserId(), each->account->Name});
    if (_state == ExpressTrainState::OnJourney)
        room.GameData = ExpressGameData{_gameId, _players, _multiplier};
    if (_state == ExpressTrainState::OnBetAvailable) {
        for (const ExpressEventPlayerData& player : _players)
            room.UserBets.push_back({player.UserId, player.Name, player.Bet});
    }
    room.GameHistoryBets = _history;
    room.Capacity = 50;
    room.MaxBet = highestStake;
    room.MinRequiredChips = fewestChips;
    room.BetOptions.assign(stakes.begin(), stakes.end());
    room.SegmentId = LeagueDesk::SegmentOf(_server, *session.account, leagueAboard);
    room.BetTime = static_cast<int32_t>(BettingTime(Said("express", "quick").has_value()).count());
    return room;
}

bool ExpressTrain::Handle(Session& session, const Envelope& request) {
    if (_isClosed && request.Code == ExpressEventJoinRoomRequest::Code) {
        ExpressEventJoinRoomResponse refusal;
        refusal.ErrorCode = 2;
        session.Tell(refusal);
    } else if (request.Code == ExpressEventJoinRoomRequest::Code) {
        Enter(session);
        session.Tell(Describe<ExpressEventJoinRoomResponse>(session));
    } else if (request.Code == ExpressEventSnapshotRequest::Code) {
        Enter(session);
        session.Tell(Describe<ExpressEventSnapshotResponse>(session));
    } else if (request.Code == ExpressEventLeaveRoomRequest::Code) {
        Leave(session);
        session.Tell(ExpressEventLeaveRoomResponse());
    } else if (const auto stake = Read<ExpressEventPlaceBetRequest>(request)) {
        OnStake(session, stake->Bet);
    } else if (const auto withdrawal = Read<ExpressEventWithdrawRequest>(request)) {
        OnWithdrawal(session, withdrawal->Withdraw);
    } else {
        return false;
    }
    return true;
}

// --- Who is on the train

void ExpressTrain::Enter(Session& session) {
    if (std::ranges::find(_present, &session) != _present.end())
        return;
    TellAll(ExpressEventParticipantJoinedResponse{{}, {session.account->UserId(), session.account->Name}});
    if (_state == ExpressTrainState::Closed) { // the player hears of it with the answer
        while (_history.size() < 6)
            _history.push_back(WayOfAJourney());
        TakeStakes();
    }
    _present.push_back(&session);
}

void ExpressTrain::Leave(Session& session) {
    if (std::erase(_present, &session) > 0)
        TellAll(ExpressEventParticipantLeftResponse{{}, session.account->UserId()});
}

bool ExpressTrain::HasStakeOf(const Account& account) const {
    return std::ranges::any_of(_players, [&](const ExpressEventPlayerData& player) {
        return player.UserId == account.UserId() && !player.HasWithdrawn;
    });
}

void ExpressTrain::OnLogin(Account& account, LoginResponse& answer) {
    if (Said("event", "express"))
        answer.User.Level = account.Level = std::max(account.Level, leastLevel);
    if (HasStakeOf(account))
        answer.Location = UserLocation::Express;
}

void ExpressTrain::OnCame(Session& session) {
    const ServerTable* table = _server.FindTableOf(session.account->UserId());
    if (!HasStakeOf(*session.account) || (table && table->GetRound()))
        return;
    Enter(session);
    session.Tell(Describe<ExpressEventJoinRoomResponse>(session));
}

ExpressEventPlayerData* ExpressTrain::FindPlayer(const QString& userId) {
    const auto found = std::ranges::find(_players, userId, &ExpressEventPlayerData::UserId);
    return found == _players.end() ? nullptr : &*found;
}

// --- Stakes

void ExpressTrain::OnStake(Session& session, int64_t stake) {
    Account& account = *session.account;
    ExpressEventPlayerData* player = FindPlayer(account.UserId());
    const bool isOffered = std::ranges::find(stakes, stake) != stakes.end();
    const bool isTooMuch =
        account.Chips < fewestChips || stake > account.Chips || stake + (player ? player->Bet : 0) > highestStake;
    if (_state != ExpressTrainState::OnBetAvailable || !isOffered || isTooMuch) {
        ExpressEventPlaceBetResponse refusal;
        refusal.ErrorCode = 1;
        return session.Tell(refusal);
    }
    _server.Give(account, -stake, CurrencyUpdateChangeReason::ExpressEventPlaceBet, "Instant");
    AddStake(account.UserId(), account.Name, stake);
}

void ExpressTrain::AddStake(const QString& userId, const QString& name, int64_t stake) {
    ExpressEventPlayerData* player = FindPlayer(userId);
    if (!player)
        player = &_players.emplace_back(ExpressEventPlayerData{userId, name});
    player->Bet += stake;
    TellAll(ExpressEventPlaceBetResponse{{}, {userId, name, player->Bet}});
}

// The client shows the way between two steps, so it may name a little less than there is by now, but never more.
void ExpressTrain::OnWithdrawal(Session& session, float shownMultiplier) {
    ExpressEventPlayerData* player = FindPlayer(session.account->UserId());
    if (_state != ExpressTrainState::OnJourney || !player || player->HasWithdrawn || !(shownMultiplier >= 1)) {
        ExpressEventWithdrawResponse refusal;
        refusal.ErrorCode = 1;
        return session.Tell(refusal);
    }
    const float multiplier = std::min(shownMultiplier, _multiplier);
    LeagueDesk::Count(_server, *session.account, leagueAboard, ValueOf(*player, multiplier));
    _server.Give(*session.account, ValueOf(*player, multiplier), CurrencyUpdateChangeReason::ExpressEventWithdrawBet,
                 "Claimable");
    GetOff(*player, multiplier);
}

void ExpressTrain::GetOff(ExpressEventPlayerData& player, float multiplier) {
    player.HasWithdrawn = true;
    player.MultiplierOnExit = multiplier;
    player.EarnedChips = ValueOf(player, multiplier);
    TellAll(ExpressEventWithdrawResponse{{}, player});
}

// --- The way of the train

int32_t ExpressTrain::RestSeconds() const {
    const auto rest = std::max(_phaseEnd - FrameClock::Instance().Now(), 0ms);
    return static_cast<int32_t>(std::chrono::ceil<std::chrono::seconds>(rest).count());
}

void ExpressTrain::Begin(ExpressTrainState state, std::chrono::milliseconds length, std::function<void()> end) {
    _state = state;
    _phaseEnd = FrameClock::Instance().Now() + length;
    _next.Start(length, std::move(end));
}

void ExpressTrain::OpenBetting() {
    if (_present.empty())
        _state = ExpressTrainState::Closed;
    else
        TakeStakes();
}

void ExpressTrain::TakeStakes() {
    _players.clear();
    _companionsExits.clear();
    _multiplier = 1;
    const auto length = BettingTime(Said("express", "quick").has_value());
    Begin(ExpressTrainState::OnBetAvailable, length, [this] { Depart(); });
    TellAll(ExpressEventStartBettingResponse{{}, ++_gameId, RestSeconds()});
    FillPlatform();
    _companionsTurns.clear();
    for (size_t i = 0; i < _companions.size(); ++i)
        _companionsTurns.insert(_companionsTurns.end(), _random() % 3 == 0 ? 2 : 1, i); // some of them stake twice
    std::ranges::shuffle(_companionsTurns, _random);
    _nextStake.Repeat((length - closedBefore) / static_cast<int64_t>(_companionsTurns.size() + 1),
                      [this] { StakeNext(); });
}

// Now and then a companion goes home, and another one comes.
void ExpressTrain::FillPlatform() {
    const size_t count = Said("event", "express") == "crowd" ? crowd : companionsAboard;
    if (_companions.size() >= count && _random() % 2 == 0) {
        const auto leaving = _companions.begin() + static_cast<std::ptrdiff_t>(_random() % _companions.size());
        TellAll(ExpressEventParticipantLeftResponse{{}, leaving->UserId});
        _companions.erase(leaving);
    }
    for (size_t number = _random() % 16; _companions.size() < count; ++number) {
        const Account& companion = _accounts.FreeCompanion(number);
        const QString userId = companion.UserId();
        if (std::ranges::find(_companions, userId, &ExpressEventUserSpectatorData::UserId) != _companions.end())
            continue;
        _companions.push_back({userId, companion.Name});
        TellAll(ExpressEventParticipantJoinedResponse{{}, _companions.back()});
    }
}

void ExpressTrain::StakeNext() {
    if (_companionsTurns.empty())
        return _nextStake.Cancel();
    const ExpressEventUserSpectatorData& companion = _companions.at(_companionsTurns.back());
    _companionsTurns.pop_back();
    _companionsExits.try_emplace(companion.UserId, 1.1F + static_cast<float>(_random() % 300) / 100);
    AddStake(companion.UserId, companion.Name, stakes.at(_random() % stakes.size()));
}

// Most journeys are short, and a few are long: half of them end before the stakes have doubled.
float ExpressTrain::WayOfAJourney() {
    const float chance = static_cast<float>(_random() % 10'000) / 10'000;
    const float shortest = Said("event", "express") == "far" ? farJourney : 1;
    return std::clamp(0.97F / (1 - chance), shortest, longestJourney);
}

void ExpressTrain::Depart() {
    _nextStake.Cancel();
    _end = WayOfAJourney();
    Begin(ExpressTrainState::OnJourney, stepTime, [this] { Travel(); });
    TellAll(ExpressEventGameStartResponse{{}, {_gameId, _players, _multiplier}});
}

void ExpressTrain::Travel() {
    if (_multiplier * growth > _end)
        return Arrive();
    _multiplier *= growth;
    for (Session* session : _present) {
        const ExpressEventPlayerData* player = FindPlayer(session->account->UserId());
        const int64_t worth = player && !player->HasWithdrawn ? ValueOf(*player, _multiplier) : 0;
        session->Tell(
            ExpressEventChangeMultiplierResponse{{}, _multiplier, worth, std::chrono::milliseconds(stepTime).count()});
    }
    for (const auto& [userId, exit] : _companionsExits) {
        ExpressEventPlayerData& player = *FindPlayer(userId);
        if (!player.HasWithdrawn && exit <= _multiplier)
            GetOff(player, exit);
    }
    Begin(ExpressTrainState::OnJourney, stepTime, [this] { Travel(); });
}

// The first ride makes a member of the league, also a lost one.
void ExpressTrain::Arrive() {
    for (const Session* session : _present) {
        if (HasStakeOf(*session->account))
            LeagueDesk::Count(_server, *session->account, leagueAboard, 0);
    }
    _players.clear();
    _companionsExits.clear();
    _history.insert(_history.begin(), _end);
    _history.resize(std::min(_history.size(), longestHistory));
    Begin(ExpressTrainState::OnDestination, stationTime, [this] { OpenBetting(); });
    TellAll(ExpressEventGameOverResponse{{}, _end, RestSeconds()});
}
