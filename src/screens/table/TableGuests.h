#pragma once

#include "screens/table/FriendRequestPopup.h"
#include "screens/table/TableScene.h"
#include "screens/table/moderator/AdminTools.h"
#include "screens/table/talk/TableChat.h"

// Everybody at the table beside the game: spectators, players who want to be friends, and moderators. Also what a press
// on a seat does.
class TableGuests {
public:
    TableGuests(TableScene scene, TableChat& chat);

    void CloseTools();

private:
    void SetSpectators(std::vector<Player> spectators);
    void OnJoined(const Player& player);
    void OnLeft(const QString& userId);
    void Tell(const Player& spectator, const char* alert);
    void OnSeatPressed(int32_t place);
    void OpenSeated(const Player& player, bool showsGifts = false);
    void OpenReport(const ReportMessage& line);
    void OpenProfile(const QString& userId, UserProfileViewOptions options, std::optional<ReportMessage> reported = {});
    Task<void> OfferSeat(int32_t seat);
    void OnFriendAnswered(const AddFriendResponse& answer);
    Task<void> ShowFriendRequest();
    std::shared_ptr<FriendRequestPopup> NextFriendRequest();
    Task<void> SendAnswer(Task<std::optional<bool>> answered);

    TableScene _scene;
    TableChat& _chat;
    std::vector<Player> _spectators;
    std::vector<FriendRequestIncomingResponse> _friendRequests; // the first one is asked first
    bool _isAskingFriends = false;
    std::shared_ptr<AdminTools> _adminTools;
    std::shared_ptr<FriendRequestPopup> _friendRequest; // the one on the screen

public:
    Lifetime lifetime;
};
