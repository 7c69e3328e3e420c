#pragma once

#include "game/connection/GameService.h"
#include "game/lobby/LiveEventController.h"
#include "game/lobby/RoomRules.h"
#include "game/messages/RiskyMessages.h"
#include "sdk/core/Timer.h"
#include "sdk/core/Undo.h"

// The rooms of all modes as the server lists them, the one where the player is, and the times at which modes are open.
class RoomsManager {
public:
    explicit RoomsManager(GameService& game);

    const std::vector<Room>& Rooms() const { return _rooms; }
    const std::vector<RiskyRoom>& RiskyRooms() const { return _riskyRooms; }
    const std::vector<Vorid51Room>& Vorid51Rooms() const { return _vorid51Rooms; }

    const Room* GetRoom(int64_t id) const;
    const Room* GetSocialRoom() const { return GetRoom(BaseRoom::SocialRoomId); }
    const Room* CurrentRoom() const { return GetRoom(_currentRoomId); }
    const RiskyRoom* CurrentRiskyRoom() const;
    std::vector<Room> GetClassicRooms() const;
    std::vector<Room> GetSpecialRooms() const;
    std::vector<Room> GetJoinableRooms(const User& user, bool isSpecial) const;

    int64_t GetLowerRoomBet() const; // the least stake anywhere, or 0
    int32_t GetMaxRound() const;

    const std::vector<LiveEventController>& RiskyEvents() const { return _riskyEvents; }
    const std::vector<LiveEventController>& Vorid51Events() const { return _vorid51Events; }
    ServerGameType LastPlayedServerGameType() const { return _lastPlayed; }

    // Asks for the counts of players every ten seconds, as long as the handle lives.
    Undo StartUpdatingLobby();

    Event<> RoomInfoUpdated;
    std::function<bool()> hasSocialPackage = [] { return false; };

private:
    void OnLogin(const LoginResponse& login);

    GameService& _game;
    std::vector<Room> _rooms;
    std::vector<RiskyRoom> _riskyRooms;
    std::vector<Vorid51Room> _vorid51Rooms;
    int64_t _currentRoomId = -1;
    std::vector<LiveEventController> _riskyEvents;
    std::vector<LiveEventController> _vorid51Events;
    ServerGameType _lastPlayed = ServerGameType::None;
    std::shared_ptr<Timer> _updates; // of the latest handle

public:
    Lifetime lifetime;
};
