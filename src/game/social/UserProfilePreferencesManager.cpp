#include "game/social/UserProfilePreferencesManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/util/Formats.h"
#include "game/foundation/web/ContentRecords.h"
#include "game/messages/TournamentMessages.h"

UserProfilePreferencesManager::UserProfilePreferencesManager(GameService& game, WebService& web,
                                                             const FacebookManager& facebook, const CurrentUser& user)
    : _web(web),
      _facebook(facebook),
      _user(user) {
    game.On<LoginResponse>(lifetime, [this](const LoginResponse& login) {
        if (!login.Success())
            return;
        _preferences.clear(); // those of another player
        Keep(login.UserProfilePreferences);
        if (_avatarAddress.isEmpty()) // it stays for as long as the game runs
            FetchRemoteAvatarList();
    });
    game.On<TournamentEnterResponse>(lifetime, [this](const TournamentEnterResponse& tournament) {
        if (tournament.Success())
            Keep(tournament.UserProfilePreferences);
    });
}

void UserProfilePreferencesManager::Keep(const std::vector<UserProfilePreferences>& preferences) {
    for (const UserProfilePreferences& each : preferences)
        _preferences[each.Uid] = each;
}

QString UserProfilePreferencesManager::NameFormat(const QString& userId, const QString& name, int mostLetters) const {
    const auto found = _preferences.find(userId.toLongLong());
    if (found != _preferences.end() && found->second.HasNickname())
        return found->second.Nickname;
    return mostLetters < 0 ? Formats::NameFormat(name) : Formats::NameFormat(name, mostLetters);
}

Task<void> UserProfilePreferencesManager::FetchRemoteAvatarList() {
    const auto answer = co_await _web.Ask<FetchRemoteAvatarListResponse>(WebCalls::Avatars);
    if (answer)
        Logger::Info("UserProfilePreferencesManager : FetchRemoteAvatarListResponse Success");
    else
        Logger::Error("UserProfilePreferencesManager : FetchRemoteAvatarListResponse Error!");
    _avatarAddress = answer ? answer->url : "";
}

QString UserProfilePreferencesManager::GetAvatarUrl(const QString& userId, int size) const {
    const int64_t id = userId.toLongLong();
    if (id > 0)
        return _facebook.Service() ? _facebook.Service()->GetProfilePictureUrl(userId, size) : "";
    const auto found = _preferences.find(id);
    if (found == _preferences.end() || !found->second.HasAvatar() || userId == _user.UserId)
        return {};
    return GetAvatarUrl(found->second.AvatarId);
}

QString UserProfilePreferencesManager::GetAvatarUrl(int32_t avatarId) const {
    return avatarId == 0 ? "" : QString(_avatarAddress).replace("{{id}}", QString::number(avatarId));
}
