#pragma once

#include "game/messages/FriendMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "screens/table/talk/TableChat.h"
#include "sdk/core/Timer.h"

#include <set>

// Whom the player may invite to the table, and who asks its owner for a seat.
class TableInvites {
public:
    TableInvites(TableScene scene, TableChat& chat);

private:
    void OnTabOpened(const QString& tab);
    void Ask(); // who is in the room, and again while the panel is open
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
    std::set<QString> _invited; // until they have come or gone
    std::vector<TableJoinWaitingRequestPlayer> _requests;
    bool _isPlaying = false;
    Timer _next;
    Timer _friendsChange;

public:
    Lifetime lifetime;
};
