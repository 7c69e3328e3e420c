#include "game/lobby/RoomsManager.h"

#include "game/foundation/Logger.h"
#include "game/messages/TableMessages.h"

namespace {

constexpr auto lobbyUpdateInterval = 10s;
constexpr int32_t mostRounds = 100; // the player chooses among them, whatever the server says

template <class Condition> std::vector<Room> Those(const std::vector<Room>& rooms, Condition condition) {
    std::vector<Room> those;
    std::ranges::copy_if(rooms, std::back_inserter(those), condition);
    return those;
}

std::vector<LiveEventController> EventsOf(const std::vector<RiskyEvent>& records, ServerGameType gameType) {
    std::vector<LiveEventController> events;
    for (const RiskyEvent& record : records)
        events.emplace_back(record, gameType);
    LiveEventController::Sort(events);
    return events;
}

} // namespace

template <class AnyRoom> RoomsManager::List<AnyRoom> RoomsManager::ListOf(std::vector<AnyRoom> rooms) {
    for (AnyRoom& room : rooms)
        room.MaxRound = std::clamp(room.MaxRound, 0, mostRounds);
    return std::make_shared<std::vector<AnyRoom>>(std::move(rooms));
}

// The answer keeps the room's whole list alive.
template <class AnyRoom> std::shared_ptr<const AnyRoom> RoomsManager::Find(const List<AnyRoom>& rooms, int64_t id) {
    const auto room = std::ranges::find(*rooms, id, &AnyRoom::RoomId);
    return room == rooms->end() ? nullptr : std::shared_ptr<const AnyRoom>(rooms, &*room);
}

RoomsManager::RoomsManager(GameService& game) : _game(game) {
    game.On<LoginResponse>(lifetime, [this](const LoginResponse& login) { OnLogin(login); });
    game.On<JoinRoomResponse>(
        lifetime, [this](const JoinRoomResponse& joined) { _currentRoomId = joined.Success() ? joined.RoomId : -1; });
    game.On<LeaveRoomResponse>(lifetime, [this](const LeaveRoomResponse& left) {
        if (left.Success())
            _currentRoomId = -1;
    });
    game.On<LobbyUpdateResponse>(lifetime, [this](const LobbyUpdateResponse& update) {
        for (const RoomStatus& status : update.RoomStatusList) {
            const auto room = std::ranges::find(*_rooms, status.RoomId, &Room::RoomId);
            if (room != _rooms->end())
                room->Users = status.Users;
        }
    });
    game.On<RiskyEnterResponse>(lifetime,
                                [this](const RiskyEnterResponse& enter) { _riskyRooms = ListOf(enter.RiskyRooms); });
    game.On<Vorid51EnterResponse>(
        lifetime, [this](const Vorid51EnterResponse& enter) { _vorid51Rooms = ListOf(enter.Vorid51Rooms); });
    game.On<RoomInfoUpdateResponse>(lifetime, [this](const RoomInfoUpdateResponse& update) {
        if (!update.Success())
            return;
        _rooms = ListOf(update.Rooms);
        RoomInfoUpdated.Raise();
    });
    game.OnUnderMaintenance.Subscribe(lifetime, [this](const GameNotificationResponse&) { _updates.reset(); });
}

// Whoever comes back to a table of Risky or 51 is still in its room, which the server need not tell again.
void RoomsManager::OnLogin(const LoginResponse& login) {
    if (!login.Success())
        return;
    _rooms = ListOf(login.Rooms);
    const bool isSamePlayer = std::exchange(_playerId, login.User.UserId) == login.User.UserId;
    if (!isSamePlayer || login.Location != UserLocation::Table || !CurrentRiskyRoom())
        _currentRoomId = -1;
    _riskyEvents = EventsOf(login.LiveEvents.RiskyEvent, ServerGameType::Risky);
    _vorid51Events = EventsOf(login.LiveEvents.Vorid51Event, ServerGameType::Vorid51);
}

RoomPtr RoomsManager::GetRoom(int64_t id) const { return Find(_rooms, id); }

RiskyRoomPtr RoomsManager::CurrentRiskyRoom() const {
    const RiskyRoomPtr room = Find(_riskyRooms, _currentRoomId);
    return room ? room : Find(_vorid51Rooms, _currentRoomId);
}

std::vector<Room> RoomsManager::GetClassicRooms() const { return Those(*_rooms, &Room::IsRegular); }

std::vector<Room> RoomsManager::GetSpecialRooms() const { return Those(*_rooms, &Room::IsSpecial); }

std::vector<Room> RoomsManager::GetJoinableRooms(const Applicant& player, bool isSpecial) const {
    return Those(*_rooms, [&](const Room& room) {
        return (isSpecial ? room.IsSpecial() : room.IsRegular())
               && RoomRules::CanJoin(room, player, hasSocialPackage()) == RejectReason::None;
    });
}

int64_t RoomsManager::GetLowerRoomBet() const {
    std::optional<int64_t> lowest;
    for (const Room& room : *_rooms) {
        if (!room.IsWatchAndPlay)
            lowest = std::min<int64_t>(lowest.value_or(room.MinCost), room.MinCost);
    }
    return lowest.value_or(0);
}

int32_t RoomsManager::GetMaxRound() const {
    int32_t most = 0;
    for (const Room& room : *_rooms)
        most = std::max(most, room.MaxRound);
    return most;
}

// The server may have let the player in though its answer is lost. The next "play now" would be for that room's stakes.
Task<JoinRoomResponse> RoomsManager::Enter(int64_t roomId) {
    const auto joined = co_await _game.Ask<JoinRoomResponse>(JoinRoomRequest{roomId});
    if (joined.ErrorCode == static_cast<int32_t>(AskError::TimedOut))
        _game.Send(LeaveRoomRequest());
    co_return joined;
}

Undo RoomsManager::StartUpdatingLobby() {
    _updates = std::make_shared<Timer>();
    _updates->Repeat(lobbyUpdateInterval, [this] {
        if (_game.IsConnected())
            _game.Send(LobbyUpdateRequest());
    });
    return Undo([updates = std::weak_ptr(_updates)] {
        if (const auto running = updates.lock())
            running->Cancel();
    });
}
