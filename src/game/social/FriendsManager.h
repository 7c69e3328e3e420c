#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/messages/FriendMessages.h"
#include "game/player/LoginEvents.h"
#include "game/social/UserProfilePreferencesManager.h"

NAMED_ENUM(FriendSortType, Online, Level, Chip)

// The player's friends, where each of them is, and whom the player has blocked. The list is fetched when a screen wants
// to show it, and pushes of the server keep it up to date.
class FriendsManager {
public:
    FriendsManager(LoginEvents& login, GameService& game, Prefs& prefs, const UserProfilePreferencesManager& profiles);

    // True once the list is there. A second call while it is under way waits for the same answer.
    Task<bool> FetchFriendListIfAvailable();
    void Reset(); // the list has to be fetched anew

    const std::vector<Friend>& FriendsList(); // in the chosen order
    FriendSortType SortType() const { return _sortType; }
    void SetSortType(FriendSortType type);

    const Friend* Find(const QString& userId) const;
    bool IsUserFriend(const QString& userId) const { return Find(userId); }
    bool IsFacebookFriend(const QString& userId) const;
    QString GetFriendName(const QString& userId) const; // empty for anybody else
    QString GetFriendXid(const QString& userId) const;
    bool HasFriendAFeature(const QString& userId, const QString& feature) const; // that has not expired
    int32_t OnlineFriendCount() const { return _onlineCount; }                   // known without the list

    void AddFriend(const QString& userId, const QString& xid);
    void RemoveFriend(const QString& userId);
    QString AnswerOf(const AddFriendResponse& answer) const; // to the player's own request, in words

    // The tables of friends who talk there. The last answer counts until the next one has come.
    void FetchFriendsVoiceChatTableStatusList();
    bool HasVoiceChatRoomsFetched() const { return _hasTables; }
    const TableStatus* GetFriendTableStatus(const QString& userId) const; // null if the friend sits at none
    std::chrono::seconds VoiceChatRoomsRefreshInterval() const { return _refreshInterval; }

    // Kept on this device, whoever plays.
    bool IsUserBlocked(const QString& userId) const { return std::ranges::find(_blocked, userId) != _blocked.end(); }
    void BlockUser(const QString& userId);
    void UnblockUser(const QString& userId);

    // Once in a frame, however much has changed: the list, its order, a friend's state, who is blocked.
    Event<> OnFriendListUpdated;
    Event<> OnFriendLocationUpdated; // a friend is in another place now

private:
    void Follow(GameService& game);
    Task<bool> Fetch();
    Task<void> TellInNextFrame();
    void TellChange();
    void Sort();
    Friend* FindToChange(const QString& userId) { return const_cast<Friend*>(Find(userId)); }
    std::vector<int64_t> VoiceTables() const;
    void TakeList(const FriendListResponse& answer);
    void TakeTables(const FetchTableInfoListResponse& answer);
    void OnLocationUpdated(const FriendLocationUpdateResponse& update);
    void OnStatusUpdated(const FriendStatusUpdateResponse& update);
    void SendBlockFriendRequest(const QString& userId, bool isBlocked);

    GameService& _game;
    Prefs& _prefs;
    const UserProfilePreferencesManager& _profiles;
    std::vector<Friend> _friends;
    std::map<QString, TableStatus> _tables; // by the friend's id
    std::vector<QString> _blocked;
    FriendSortType _sortType = FriendSortType::Online;
    std::chrono::seconds _refreshInterval{5};
    int32_t _onlineCount = 0;
    std::optional<Task<bool>> _fetching;
    bool _isFetched = false;
    bool _hasTables = false;
    bool _isSorted = true;
    bool _isTelling = false;
    bool _hasMoved = false;

public:
    Lifetime lifetime;
};
