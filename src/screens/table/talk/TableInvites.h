#pragma once

#include "game/messages/FriendMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "screens/table/talk/TableChat.h"
#include "sdk/core/Timer.h"

#include <set>

// The players whom this one may invite to the table, and those who ask its owner for a seat.
class TableInvites {
public:
    TableInvites(TableScene scene, TableChat& chat);

private:
    void OnTabOpened(const QString& tab);
    void Ask(); // for the players in the room; repeats while the panel is open
    void OnGameStarted();
    void Invite(const QString& userId);
    void Answer(const QString& userId, bool isAccepted);
    void Report(const char* phylum, const QString& way, int64_t xid) const;
    bool IsAtTable(const QString& userId) const { return _chat.Find(userId).has_value(); }
    void ShowPeople() const;
    void ShowRequests() const;

    TableScene _scene;
    TableChat& _chat;
    std::vector<UserMeta> _inRoom;
    std::set<QString> _invited; // players, until they have come or left
    std::vector<TableJoinWaitingRequestPlayer> _requests;
    bool _isPlaying = false;
    Timer _next;
    Timer _friendsChange;

public:
    Lifetime lifetime;
};
