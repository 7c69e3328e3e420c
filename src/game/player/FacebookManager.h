#pragma once

#include "game/foundation/Error.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/web/CatalogueRecords.h"
#include "sdk/core/Event.h"
#include "sdk/core/Task.h"

struct FacebookProfile {
    std::optional<::Error> Error;
    FacebookUser User;
};

// The social network's own SDK, as each platform brings it along.
class IFacebookService {
public:
    virtual ~IFacebookService() = default;

    virtual Task<std::optional<Error>> Init() = 0;
    virtual Task<std::optional<Error>> Login() = 0; // ends at once for a player who is still signed in
    virtual void Logout() = 0;
    virtual Task<FacebookProfile> FetchUserProfile() = 0;
    virtual Task<bool> FetchUserFriends() = 0;
    virtual Task<std::optional<Error>> GetReadPermission(QString permission) = 0;
    virtual Task<std::optional<Error>> SendAppRequest(QString message, std::vector<int64_t> recipients,
                                                      QString title) = 0;

    virtual QString GetAccessToken() const = 0;         // empty while nobody is signed in
    virtual std::vector<int64_t> GetRoster() const = 0; // the friends who play, too
    virtual bool HasPermission(const QString& permission) const = 0;
    virtual QString GetProfilePictureUrl(const QString& userId, int size) const = 0;
};

// The way to the social network. It may be missing on this platform, or out of reach today; players who have logged in
// through it before then come in by what was stored.
class FacebookManager {
public:
    static constexpr auto FriendsPermission = "user_friends";
    static constexpr auto UserIdKey = "PrefKeyFbUserId";
    static constexpr auto UserIdBackupKey = "PrefKeyFbUserIdBackup"; // outlives a logout

    explicit FacebookManager(const Prefs& prefs) : _prefs(prefs) {}

    void SetFacebookService(std::unique_ptr<IFacebookService> service) { _service = std::move(service); }
    IFacebookService* Service() const { return _service.get(); } // null without one

    std::optional<bool> IsReachable; // nothing until the web service has told it

    bool ShouldFakeFbLogin() const { return !IsReachable.value_or(true); }
    bool IsLoggedIn() const { return _service && !_service->GetAccessToken().isEmpty(); }
    bool IsPreviouslyLoggedIn() const { return !_prefs.GetString(UserIdKey).isEmpty(); }
    QString FbUserIdForFakeLogin() const { return _prefs.GetString(UserIdKey, _prefs.GetString(UserIdBackupKey, "0")); }

    bool HasPermission(const QString& permission) const { return _service && _service->HasPermission(permission); }
    Task<std::optional<Error>> GetReadPermission(QString permission);
    void Logout() {
        if (_service)
            _service->Logout();
    }

    Event<> OnPermissionChanged;

private:
    const Prefs& _prefs;
    std::unique_ptr<IFacebookService> _service;

public:
    Lifetime lifetime;
};
