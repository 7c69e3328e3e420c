#pragma once

#include "game/Client.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/LobbyMessages.h"
#include "screens/doors/ModeCard.h"

// The cards of the modes that are played in rooms, and of tables among friends.
class LobbyModes {
public:
    explicit LobbyModes(Client& client);

    // The rooms of a kind, each of which may say why it is closed to the player.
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
