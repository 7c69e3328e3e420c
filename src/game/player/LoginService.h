#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/preferences/SecretBox.h"
#include "game/foundation/web/LoginRecords.h"
#include "game/player/CurrentUser.h"
#include "sdk/core/json/JsonValue.h"

// What the last web login has brought. With its hash the player comes back after a short absence without another one.
struct LoginData {
    int64_t UserId = 0;
    QString Hash;
    std::optional<QString> GiftHash;
    std::optional<QString> AchievementHash;
    std::optional<QString> FrameHash;
    std::vector<GameServerInfo> GameServers;
    bool IsNewUser = false;
    LoginConfig Config;
    ::LoginType LoginType = ::LoginType::Guest;
    int64_t Xid = 0;
};

// A first-party token: with it the web service accepts a player of the social network without a new sign-in there.
struct UserFPT {
    QString Uid;
    QString Token;
    QString Secret;
};

class LoginService {
public:
    LoginService(Prefs& prefs, const SecretBox& secrets) : _prefs(prefs), _secrets(secrets) {}

    const LoginData& GetLoginData() const { return _data; }
    void SetLoginData(LoginData data) { _data = std::move(data); }
    void ClearCache() { _data = {}; }

    std::optional<UserFPT> GetFPT(const QString& uid) const;
    void SaveFPT(const UserFPT& token);
    void ClearFPT(const QString& uid);

private:
    JsonObject ReadTokens() const;
    void WriteTokens(const JsonObject& tokens);

    Prefs& _prefs;
    const SecretBox& _secrets;
    LoginData _data;
};
