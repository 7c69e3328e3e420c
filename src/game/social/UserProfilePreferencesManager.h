#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "game/player/FacebookManager.h"
#include "game/player/LoginEvents.h"

struct ProfileFrameEarnedResponse;

// How other players appear to this one, who may give them names. Players of the social network have their picture
// there. Guests have none: for each of them this player may choose one from the catalogue of the web service. The
// player's own frame is kept here, too.
class UserProfilePreferencesManager {
public:
    static constexpr int32_t DefaultAvatar = 0; // without a picture of its own
    static constexpr int32_t NoAvatar = -1;     // none was chosen
    static constexpr int32_t DefaultFrame = 0;

    UserProfilePreferencesManager(LoginEvents& login, GameService& game, WebService& web,
                                  const FacebookManager& facebook, const CurrentUser& user);

    // The nickname, whatever its length, or else the name in the game's way.
    QString NameFormat(const QString& userId, const QString& name, int mostLetters = -1) const;

    QString GetAvatarUrl(const QString& userId, int size) const; // empty without a picture
    QString GetAvatarUrl(int32_t avatarId) const;

    const std::vector<int32_t>& AvatarIds() const { return _avatars; } // to choose from, the default one first
    int32_t AvatarOf(const QString& userId) const;                     // that this player has chosen for the other one
    void UpdateUserNickname(const QString& userId, const QString& nickname);
    void UpdateUserAvatar(const QString& userId, int32_t avatarId);

    int32_t SelectedFrameId() const { return _frames.SelectedFrameId; }
    bool OwnsFrame(int32_t frameId) const {
        return std::ranges::find(_frames.AvailableFrameIds, frameId) != _frames.AvailableFrameIds.end();
    }
    void UpdateUserFrame(int32_t frameId); // the player's own

    Event<> OnChanged; // somebody's name or picture, the list of pictures, or the player's frames

private:
    Task<void> FetchRemoteAvatarList();
    void Keep(const std::vector<UserProfilePreferences>& preferences);
    void KeepFrames(const UserProfileFramePreferences& frames);
    void OnFrameEarned(const ProfileFrameEarnedResponse& earned);
    UserProfilePreferences& PreferencesOf(const QString& userId);

    WebService& _web;
    const FacebookManager& _facebook;
    const CurrentUser& _user;
    std::map<int64_t, UserProfilePreferences> _preferences; // by the other player's id
    QString _avatarAddress;                                 // with {{id}} in the place of the number
    std::vector<int32_t> _avatars;
    UserProfileFramePreferences _frames;

public:
    Lifetime lifetime;
};
