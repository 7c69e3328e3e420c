#pragma once

#include "game/connection/GameService.h"
#include "game/lobby/LiveEventController.h"
#include "game/lobby/RoomRules.h"
#include "game/messages/LobbyMessages.h"
#include "game/messages/RiskyMessages.h"
#include "sdk/core/Timer.h"
#include "sdk/core/Undo.h"

using RoomPtr = std::shared_ptr<const Room>;
using RiskyRoomPtr = std::shared_ptr<const RiskyRoom>;

// The rooms of all modes as the server lists them, the one where the player is, and the times at which modes are open.
// A room that somebody holds stays as it is when the server sends new lists.
class RoomsManager {
public:
    explicit RoomsManager(GameService& game);

    const std::vector<Room>& Rooms() const { return *_rooms; }
    const std::vector<RiskyRoom>& RiskyRooms() const { return *_riskyRooms; }
    const std::vector<Vorid51Room>& Vorid51Rooms() const { return *_vorid51Rooms; }

    // Null for none.
    RoomPtr GetRoom(int64_t id) const;
    RoomPtr GetSocialRoom() const { return GetRoom(BaseRoom::SocialRoomId); }
    RoomPtr CurrentRoom() const { return GetRoom(_currentRoomId); }
    bool IsInRoom() const { return _currentRoomId >= 0; } // of whatever mode, also in one that is no longer listed
    RiskyRoomPtr CurrentRiskyRoom() const;
    std::vector<Room> GetClassicRooms() const;
    std::vector<Room> GetSpecialRooms() const;
    std::vector<Room> GetJoinableRooms(const Applicant& player, bool isSpecial) const;

    int64_t GetLowerRoomBet() const; // the least stake anywhere, or 0
    int32_t GetMaxRound() const;

    const std::vector<LiveEventController>& RiskyEvents() const { return _riskyEvents; }
    const std::vector<LiveEventController>& Vorid51Events() const { return _vorid51Events; }

    Task<JoinRoomResponse> Enter(int64_t roomId);

    // Asks for the counts of players every ten seconds, as long as the handle lives.
    Undo StartUpdatingLobby();

    Event<> RoomInfoUpdated;
    std::function<bool()> hasSocialPackage = [] { return false; };

private:
    template <class AnyRoom> using List = std::shared_ptr<std::vector<AnyRoom>>;

    void OnLogin(const LoginResponse& login);
    template <class AnyRoom> static List<AnyRoom> ListOf(std::vector<AnyRoom> rooms);
    template <class AnyRoom> static std::shared_ptr<const AnyRoom> Find(const List<AnyRoom>& rooms, int64_t id);

    GameService& _game;
    List<Room> _rooms = ListOf<Room>({});
    List<RiskyRoom> _riskyRooms = ListOf<RiskyRoom>({});
    List<Vorid51Room> _vorid51Rooms = ListOf<Vorid51Room>({});
    int64_t _currentRoomId = -1;
    QString _playerId; // of the last login
    std::vector<LiveEventController> _riskyEvents;
    std::vector<LiveEventController> _vorid51Events;
    std::shared_ptr<Timer> _updates; // of the latest handle

public:
    Lifetime lifetime;
};
