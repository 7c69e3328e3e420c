#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "game/player/FacebookManager.h"

// How a player appears to this one, who may give him a name of his own choice. Whoever comes through the social network
// has his picture there. A guest has none: each player may choose one for him from the catalogue of the web service.
class UserProfilePreferencesManager {
public:
    UserProfilePreferencesManager(GameService& game, WebService& web, const FacebookManager& facebook,
                                  const CurrentUser& user);

    // The nickname, whatever its length, or else the name in the game's way.
    QString NameFormat(const QString& userId, const QString& name, int mostLetters = -1) const;

    QString GetAvatarUrl(const QString& userId, int size) const; // empty without a picture
    QString GetAvatarUrl(int32_t avatarId) const;

private:
    Task<void> FetchRemoteAvatarList();
    void Keep(const std::vector<UserProfilePreferences>& preferences);

    WebService& _web;
    const FacebookManager& _facebook;
    const CurrentUser& _user;
    std::map<int64_t, UserProfilePreferences> _preferences; // by the other one's id
    QString _avatarAddress;                                 // with {{id}} in the place of the number

public:
    Lifetime lifetime;
};
