#pragma once

#include "game/account/FacebookManager.h"
#include "game/foundation/web/WebService.h"
#include "game/model/CurrentUser.h"
#include "game/protocol/GameService.h"
#include "sdk/core/Single.h"

// Where the picture of a player lies. Who comes through the social network has one there. A guest has none: each player
// may choose one for him from the catalogue of the web service.
class UserProfilePreferencesManager : public Single<UserProfilePreferencesManager> {
public:
    UserProfilePreferencesManager(GameService& game, WebService& web, const FacebookManager& facebook,
                                  const CurrentUser& user);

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
