#pragma once

#include "game/player/FacebookManager.h"

#include <QStringList>

struct FacebookToken {
    QString Text;
    QString UserId;
    QStringList Permissions;
};

// What the SDK answers: to a dialog, or the JSON of a question to the graph.
struct FacebookAnswer {
    QString Error; // in the SDK's words; empty for none
    bool IsCancelled = false;
    QByteArray Raw; // may hold a token: it is never logged
};

struct FacebookRequestAnswer : FacebookAnswer {
    QString RequestId;
    QStringList Recipients;
};

// The social network's SDK as each platform brings it along. What its answers mean is judged by `FacebookService`.
class IFacebookSdk {
public:
    virtual ~IFacebookSdk() = default;

    virtual Task<bool> Init() = 0; // whether it can be used
    virtual void ActivateApp() = 0;
    virtual Task<std::optional<FacebookAnswer>> LogIn(QStringList permissions) = 0;
    virtual void LogOut() = 0;
    virtual std::optional<FacebookToken> Token() const = 0; // of the player who is signed in
    virtual Task<FacebookAnswer> Get(QString path) = 0;     // from the graph
    virtual Task<FacebookRequestAnswer> SendAppRequest(QString message, std::vector<int64_t> recipients,
                                                       QString title) = 0;
};

// The game's own values at the social network. They stand in no source.
struct FacebookSettings {
    QString GraphUrl;
    QString AppId;
    QString ClientToken;
};

// The only way to the social network: sign-in, profile, friends, invitations. Profile and friends are kept in memory
// for the player who is signed in.
class FacebookService : public IFacebookService {
public:
    FacebookService(IFacebookSdk& sdk, FacebookSettings settings) : _sdk(sdk), _settings(std::move(settings)) {}

    Task<std::optional<Error>> Init() override;
    Task<std::optional<Error>> Login() override;
    void Logout() override;
    Task<FacebookProfile> FetchUserProfile() override;
    Task<bool> FetchUserFriends() override;
    Task<std::optional<Error>> GetReadPermission(QString permission) override;
    Task<std::optional<Error>> SendAppRequest(QString message, std::vector<int64_t> recipients, QString title) override;

    QString GetAccessToken() const override;
    std::vector<int64_t> GetRoster() const override;
    bool HasPermission(const QString& permission) const override;
    QString GetProfilePictureUrl(const QString& userId, int size) const override;

private:
    Task<std::optional<FacebookAnswer>> SignIn(QStringList permissions); // nothing if it takes too long
    Task<FacebookAnswer> Get(QString path);
    QString UserId() const { return _sdk.Token() ? _sdk.Token()->UserId : ""; }

    IFacebookSdk& _sdk;
    const FacebookSettings _settings;
    bool _isAppActivated = false;
    std::optional<FacebookUser> _user;
    std::map<QString, std::vector<int64_t>> _friends; // by the id of the player who is signed in

public:
    Lifetime lifetime;
};
