#pragma once

#include "screens/table/FriendRequestPopup.h"
#include "screens/table/TableScene.h"
#include "screens/table/moderator/AdminTools.h"

// Who is there beside the game: those who watch, those who would like to be friends, a moderator. And the seats, as far
// as one may press them.
class TableGuests {
public:
    explicit TableGuests(TableScene scene);

    void CloseTools();

private:
    void OnJoined(const Player& player);
    void OnLeft(const QString& userId);
    static void Tell(const Player& spectator, const char* alert);
    void OnSeatPressed(int32_t place);
    void OpenProfile(const Player& player);
    Task<void> OfferSeat(int32_t seat);
    Task<void> ShowFriendRequest();
    std::optional<FriendRequestIncomingResponse> TakeFriendRequest();

    TableScene _scene;
    std::vector<Player> _spectators;
    std::vector<FriendRequestIncomingResponse> _friendRequests;
    std::shared_ptr<AdminTools> _adminTools;
    bool _isFriendAsking = false;

public:
    Lifetime lifetime;
};
