#include "game/social/FriendsManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/messages/TournamentMessages.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/Saturated.h"

namespace {

constexpr auto blockedKey = "PrefKeyBlockedUsers";
constexpr int64_t secondsUntilOfflineIsTold = 70;

// Where the friend is, in a room that this client knows, or nowhere.
void SetLocation(Friend& player, const std::optional<UserLocationDetail>& location,
                 const std::optional<FriendTableInfoDetail>& table) {
    player.UserLocationDetail = location;
    player.FriendTableInfoDetail = table;
    if (location
        && (location->RoomLocation < FriendRoomLocation::BasicRoom
            || location->RoomLocation > FriendRoomLocation::ExpressRoom)) {
        Logger::Warn("[FriendsManager]::UpdateFriendLocation RoomLocation not found in this client. RoomLocation: "
                     + QString::number(static_cast<int32_t>(location->RoomLocation)));
        player.UserLocationDetail.reset();
    }
    player.IsInTable &= player.UserLocationDetail.has_value();
}

bool IsAtVoiceTable(const Friend& player) {
    return player.IsOnline && player.IsInTable && player.FriendTableInfoDetail
           && player.FriendTableInfoDetail->VoiceChat;
}

} // namespace

FriendsManager::FriendsManager(LoginEvents& login, GameService& game, Prefs& prefs,
                               const UserProfilePreferencesManager& profiles)
    : _game(game),
      _prefs(prefs),
      _profiles(profiles),
      _blocked(prefs.GetData<std::vector<QString>>(blockedKey)) {
    login.loggedOut.Subscribe(lifetime, [this] {
        _onlineCount = 0;
        Reset();
    });
    Follow(game);
}

void FriendsManager::Follow(GameService& game) {
    game.On<LoginResponse>(lifetime, [this](const LoginResponse& login) {
        if (!login.Success())
            return;
        Reset(); // much may have happened since the last one
        for (const int64_t id : login.BlockedFriends) {
            if (const QString userId = QString::number(id); !IsUserBlocked(userId))
                BlockUser(userId);
        }
    });
    game.On<FriendListResponse>(lifetime, [this](const FriendListResponse& answer) { TakeList(answer); });
    game.On<FriendLocationUpdateResponse>(
        lifetime, [this](const FriendLocationUpdateResponse& update) { OnLocationUpdated(update); });
    game.On<FriendStatusUpdateResponse>(lifetime,
                                        [this](const FriendStatusUpdateResponse& update) { OnStatusUpdated(update); });
    game.On<OnlineFriendCountUpdateResponse>(lifetime, [this](const OnlineFriendCountUpdateResponse& update) {
        _onlineCount = update.Count;
        TellChange();
    });
    game.On<AddFriendResponse>(lifetime, [this](const AddFriendResponse& answer) {
        if (answer.Success() && answer.IsAccepted() && answer.FriendUser && !IsUserFriend(answer.FriendUser->UserId))
            _friends.push_back(*answer.FriendUser);
        TellChange();
    });
    game.On<RemoveFriendResponse>(lifetime, [this](const RemoveFriendResponse& removed) {
        if (removed.Success()
            && std::erase_if(_friends, [&](const Friend& each) { return each.UserId == removed.UserId; }))
            TellChange();
    });
    game.On<UserInfoUpdateResponse>(lifetime, [this](const UserInfoUpdateResponse& update) {
        Friend* player = FindToChange(update.UserId);
        if (!player)
            return;
        player->Chips = update.Chips;
        player->GameFeatures = update.GameFeatures;
        TellChange();
    });
    game.On<TournamentExitResponse>(lifetime, [this](const TournamentExitResponse&) { Reset(); });
    game.On<FetchTableInfoListResponse>(lifetime,
                                        [this](const FetchTableInfoListResponse& answer) { TakeTables(answer); });
}

void FriendsManager::Reset() {
    _isFetched = _hasTables = false;
    _friends.clear();
    _tables.clear();
    TellChange();
}

// --- The list

Task<bool> FriendsManager::FetchFriendListIfAvailable() {
    if (_isFetched)
        co_return true;
    if (!_fetching || _fetching->HasEnded())
        _fetching = Fetch();
    const Task<bool> fetching = *_fetching;
    co_return co_await fetching;
}

Task<bool> FriendsManager::Fetch() {
    const auto answer = co_await _game.Ask<FriendListResponse>(FriendListRequest());
    co_return answer.Success();
}

void FriendsManager::TakeList(const FriendListResponse& answer) {
    if (!answer.Success())
        return;
    _isFetched = true;
    _refreshInterval = std::chrono::seconds(std::max(answer.SocialRoomsRefreshInterval, 1));
    _friends = answer.FriendList;
    const QDateTime now = QDateTime::currentDateTimeUtc(); // one for all, or those online would be sorted by it
    for (Friend& each : _friends) {
        each.InitialDate = now;
        SetLocation(each, std::optional(each.UserLocationDetail), std::optional(each.FriendTableInfoDetail));
    }
    TellChange();
    FetchFriendsVoiceChatTableStatusList();
}

void FriendsManager::TellChange() {
    _isSorted = false;
    if (!std::exchange(_isTelling, true))
        TellInNextFrame();
}

Task<void> FriendsManager::TellInNextFrame() {
    co_await NextFrame();
    _isTelling = false;
    if (std::exchange(_hasMoved, false))
        OnFriendLocationUpdated.Raise();
    OnFriendListUpdated.Raise();
}

const std::vector<Friend>& FriendsManager::FriendsList() {
    if (!std::exchange(_isSorted, true))
        Sort();
    return _friends;
}

void FriendsManager::SetSortType(FriendSortType type) {
    _sortType = type;
    TellChange();
}

// Each friend is looked at once: there may be thousands.
void FriendsManager::Sort() {
    using Place = std::tuple<int64_t, bool, bool, int64_t, int64_t, size_t>; // the smallest comes first
    std::vector<Place> places;
    for (const Friend& each : _friends) {
        const int64_t most = _sortType == FriendSortType::Chip    ? each.Chips
                             : _sortType == FriendSortType::Level ? each.Level
                                                                  : 0;
        places.emplace_back(Saturated::Difference<int64_t>(0, most), !each.IsInTable, !each.IsOnline,
                            -each.LastSeenDateTime().toSecsSinceEpoch(), each.Chips, places.size());
    }
    std::ranges::sort(places);
    std::vector<Friend> sorted;
    sorted.reserve(_friends.size());
    for (const Place& place : places)
        sorted.push_back(std::move(_friends[std::get<size_t>(place)]));
    _friends = std::move(sorted);
}

const Friend* FriendsManager::Find(const QString& userId) const {
    const auto found = std::ranges::find(_friends, userId, &Friend::UserId);
    return found == _friends.end() ? nullptr : &*found;
}

bool FriendsManager::IsFacebookFriend(const QString& userId) const {
    const Friend* player = Find(userId);
    return player && player->Ftype;
}

QString FriendsManager::GetFriendName(const QString& userId) const {
    const Friend* player = Find(userId);
    return player ? player->Name : "";
}

QString FriendsManager::GetFriendXid(const QString& userId) const {
    const Friend* player = Find(userId);
    return player ? QString::number(player->Xid) : "";
}

bool FriendsManager::HasFriendAFeature(const QString& userId, const QString& feature) const {
    const Friend* player = Find(userId);
    return player && std::ranges::any_of(player->GameFeatures, [&](const GameFeature& each) {
               return each.Name == feature && !each.HasFeatureExpired();
           });
}

// --- What the server says of one of them

void FriendsManager::OnLocationUpdated(const FriendLocationUpdateResponse& update) {
    Friend* player = FindToChange(update.UserId);
    if (!player)
        return;
    player->IsInTable = update.IsInTable;
    player->IsOnline = update.IsInTable || update.IsInLobby;
    SetLocation(*player, update.UserLocationDetail, update.FriendTableInfoDetail);
    _hasMoved = true;
    TellChange();
}

void FriendsManager::OnStatusUpdated(const FriendStatusUpdateResponse& update) {
    _onlineCount = update.OnlineFriendCount;
    for (const FriendStatus& status : update.UpdatedFriendList) {
        Friend* player = FindToChange(status.UserId);
        if (!player)
            continue;
        player->IsOnline = status.IsOnline;
        if (status.IsOnline)
            continue;
        player->InitialDate = QDateTime::currentDateTimeUtc();
        player->LastSeenInSeconds = secondsUntilOfflineIsTold;
    }
    TellChange();
}

// --- Voice tables

std::vector<int64_t> FriendsManager::VoiceTables() const {
    std::vector<int64_t> tables;
    for (const Friend& each : _friends) {
        if (IsAtVoiceTable(each))
            tables.push_back(each.FriendTableInfoDetail->TableId);
    }
    return tables;
}

void FriendsManager::FetchFriendsVoiceChatTableStatusList() {
    if (!_isFetched)
        return;
    if (const auto tables = VoiceTables(); !tables.empty())
        return _game.Send(FetchTableInfoListRequest{tables});
    _tables.clear();
    _hasTables = true;
    TellChange();
}

void FriendsManager::TakeTables(const FetchTableInfoListResponse& answer) {
    _tables.clear();
    _hasTables = true;
    TellChange();
    if (!answer.Success())
        return;
    for (const Friend& each : _friends) {
        if (!IsAtVoiceTable(each))
            continue;
        const auto table = std::ranges::find_if(answer.TableStatusList, [&](const TableStatus& status) {
            return std::ranges::find(status.Users, each.UserId, &SeatPlayerInfo::UserId) != status.Users.end();
        });
        if (table != answer.TableStatusList.end())
            _tables[each.UserId] = *table;
        else
            Logger::Warn("[FriendsManager] OnReceivedFriendsVoiceTableInfoListResponse tableStatus not found for "
                         "friend userId: "
                         + each.UserId);
    }
}

const TableStatus* FriendsManager::GetFriendTableStatus(const QString& userId) const {
    const auto found = _tables.find(userId);
    return found == _tables.end() ? nullptr : &found->second;
}

// --- What the player wants

void FriendsManager::AddFriend(const QString& userId, const QString& xid) {
    _game.Send(AddFriendRequest{userId.toLongLong()});
    Analytics::Track(
        {.Counter = "other_profile", .Kingdom = "add_friend", .Family = xid, .Genus = Analytics::GetUserInfo()});
}

void FriendsManager::RemoveFriend(const QString& userId) { _game.Send(RemoveFriendRequest{userId}); }

QString FriendsManager::AnswerOf(const AddFriendResponse& answer) const {
    return Localization::Localized(
        answer.IsAccepted() ? "add_friend_accepted" : "add_friend_rejected",
        {answer.FriendUser ? _profiles.NameFormat(answer.FriendUser->UserId, answer.FriendUser->Name) : ""});
}

void FriendsManager::BlockUser(const QString& userId) {
    if (!IsUserBlocked(userId)) {
        _blocked.push_back(userId);
        _prefs.SetData(blockedKey, _blocked);
    }
    SendBlockFriendRequest(userId, true);
}

void FriendsManager::UnblockUser(const QString& userId) {
    if (std::erase(_blocked, userId) > 0)
        _prefs.SetData(blockedKey, _blocked);
    SendBlockFriendRequest(userId, false);
}

void FriendsManager::SendBlockFriendRequest(const QString& userId, bool isBlocked) {
    Logger::Info(QString("FriendsManager : SendBlockFriendRequest targetUserId: %1 || message: %2")
                     .arg(userId, isBlocked ? "True" : "False"));
    _game.Send(BlockFriendRequest{userId.toLongLong(), isBlocked});
    TellChange();
}
