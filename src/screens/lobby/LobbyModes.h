#pragma once

#include "game/Client.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/LobbyMessages.h"
#include "screens/doors/ModeCard.h"

// The cards of the modes that are played in rooms, and of tables among friends.
class LobbyModes {
public:
    explicit LobbyModes(Client& client);

    // Opens the rooms of one kind. Each room tells if it is closed to the player, and why.
    void SelectRoom(std::vector<Room> rooms);

private:
    QString LockOfRooms() const;
    QString LockAmongFriends() const;
    void EnterLobby(const JoinRoomResponse& joined);
    Task<void> MeetFriends();

    Client& _client;
    TableJoinRestriction _restriction;

public:
    Lifetime lifetime;
};
