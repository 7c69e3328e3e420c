/*
 * Turns the raw answers of the Facebook SDK into the game's own errors, profile and friends.
 * Sign-in and permission dialogs run through `SignIn` and are judged by `FaultOf`; questions to
 * the graph run through `Get`. Both helpers limit the wait, so a silent SDK ends as a failure. The
 * SDK's token decides who is signed in: profile, friends and further permissions need it, and
 * cached data is matched against its user id.
 */
#include "game/player/FacebookService.h"

#include "game/foundation/Logger.h"
#include "game/player/OutsideService.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/tasks/TaskUtil.h"

#include <QUrl>
#include <QUrlQuery>

namespace {

const QString service = "[FacebookService]::";
constexpr auto tokenRefused = "190"; // it has expired, or the player has changed the password

// Nothing comes back for JSON that is not an object. The object is copied out because `value` ends
// with this function.
std::optional<JsonObject> ObjectIn(const QByteArray& raw) {
    const JsonValue value = Json::Deserialize(raw);
    const auto* object = value.As<JsonObject>();
    return object ? std::optional(*object) : std::nullopt;
}

// Gives "none" when the answer holds no JSON object, so there is a text to log and compare in that
// case too.
QString CodeIn(const QByteArray& raw) {
    const auto answer = ObjectIn(raw);
    return answer ? answer->GetObject("error").GetString("code", "none") : "none";
}

// Why a sign-in, or the question for a permission, has brought nothing.
std::optional<Error> FaultOf(const std::optional<FacebookAnswer>& answer, const QString& what) {
    // No answer at all can mean that `SignIn` ran out of time or that the SDK itself returned
    // nothing.
    if (!answer) {
        Logger::Error(service + what + " Failed with Empty SDK Response!");
        return Error{ErrorType::Default};
    }
    // Tested before the cancellation: an answer that carries both counts as an error.
    if (!answer->Error.isEmpty()) {
        Logger::Error(service + what + " Error Code:" + CodeIn(answer->Raw));
        return Error{ErrorType::FacebookSdkError};
    }
    // A type of its own lets callers tell a player who changed their mind from a real failure.
    if (answer->IsCancelled) {
        Logger::Info(service + what + " Cancelled by User");
        return Error{ErrorType::FacebookLoginCancelled};
    }
    return std::nullopt;
}

} // namespace

Task<std::optional<Error>> FacebookService::Init() {
    // Running out of time yields an empty optional, which `value_or(false)` treats like an SDK
    // that reports it cannot be used.
    if (!(co_await WithTimeout(*this, _sdk.Init(), OutsideService::LongestAnswer)).value_or(false)) {
        Logger::Error(service + "Init - Failed to Initialize Facebook SDK");
        co_return Error{ErrorType::FacebookSdkError};
    }
    // `Init` may be called again, but the app is activated once. A failed attempt returns earlier
    // and leaves the flag unset, so a later success still activates it.
    if (!std::exchange(_isAppActivated, true)) {
        Logger::Info(service + "ActivateApp");
        _sdk.ActivateApp();
    }
    co_return std::nullopt;
}

Task<std::optional<Error>> FacebookService::Login() {
    if (_sdk.Token()) {
        Logger::Info(service + "Login Success => Already logged in!");
        co_return std::nullopt;
    }
    // Only the token is checked afterwards, not the permissions. A player who signs in but
    // withholds the friends list is therefore logged in, and `FetchUserFriends` finds the
    // permission missing.
    const auto answer = co_await SignIn({"public_profile", "email", FacebookManager::FriendsPermission});
    if (const auto fault = FaultOf(answer, "Login"))
        co_return fault;
    // An answer without a fault is not enough; everything else here works from the token.
    if (!_sdk.Token()) {
        Logger::Error(service + "Login Failed with Unknown Error");
        co_return Error{ErrorType::LoginFailed};
    }
    Logger::Info(service + "Login Success");
    co_return std::nullopt;
}

Task<std::optional<FacebookAnswer>> FacebookService::SignIn(QStringList permissions) {
    const auto answer = co_await WithTimeout(*this, _sdk.LogIn(std::move(permissions)), OutsideService::LongestSignIn);
    // There are two layers of optional: the outer is empty when time ran out, the inner when the
    // SDK gave no answer. Both become nothing here.
    co_return answer.value_or(std::nullopt);
}

Task<FacebookAnswer> FacebookService::Get(QString path) {
    const auto answer = co_await WithTimeout(*this, _sdk.Get(std::move(path)), OutsideService::LongestAnswer);
    // Running out of time becomes an ordinary answer with an error text and empty `Raw`, so
    // callers need no separate case for it.
    co_return answer.value_or(FacebookAnswer{.Error = "no answer"});
}

void FacebookService::Logout() {
    Logger::Info(service + "Logout - is logged in: " + (_sdk.Token() ? "True" : "False"));
    if (_sdk.Token())
        _sdk.LogOut();
}

Task<FacebookProfile> FacebookService::FetchUserProfile() {
    if (!_sdk.Token()) {
        Logger::Error(service + "FetchUserProfile Failed - FB is not logged in");
        co_return FacebookProfile{Error{ErrorType::Default}, {}};
    }
    // `Logout` does not clear `_user`. Comparing its id with the token's keeps one player's
    // profile from being returned to the next.
    if (_user && QString::number(_user->UserId) == UserId()) {
        Logger::Info(service + "FetchUserProfile - returning cached user profile");
        co_return FacebookProfile{{}, *_user};
    }
    const FacebookAnswer answer =
        co_await Get("/me?fields=id,name,first_name,last_name,email,payment_mobile_pricepoints");
    if (!answer.Error.isEmpty()) {
        const QString code = CodeIn(answer.Raw);
        Logger::Error(service + "FetchUserProfile Error Code:" + code);
        // Only a refused token ends the session. After other errors it stays, and the profile can
        // be asked for again without a new dialog.
        if (code == tokenRefused)
            Logout(); // the next try asks the player to sign in
        co_return FacebookProfile{Error{ErrorType::FacebookProfileRequestFailed}, {}};
    }
    // An answer without an error can still be something other than a JSON object.
    const auto profile = ObjectIn(answer.Raw);
    if (!profile) {
        Logger::Error(service + "FetchUserProfile Failed");
        co_return FacebookProfile{Error{ErrorType::FacebookSdkError}, {}};
    }
    Logger::Info(service + "FetchUserProfile successfully retrieved user profile");
    _user = FacebookUser::FromProfile(*profile);
    co_return FacebookProfile{{}, *_user};
}

// One page is enough for anybody.
Task<bool> FacebookService::FetchUserFriends() {
    // Also true when nobody is signed in. Clearing the lists makes `GetRoster` return nothing once
    // the permission is gone.
    if (!HasPermission(FacebookManager::FriendsPermission)) {
        Logger::Info(service + "FetchUserFriends - No user_friends permission!");
        _friends.clear();
        co_return false;
    }
    // An empty list does not count as cached, so a player without friends in the game is asked
    // about again on each call.
    if (!GetRoster().empty()) {
        Logger::Info(service + "FetchUserFriends - returning cached user friends");
        co_return true;
    }
    const FacebookAnswer answer = co_await Get("me/friends?name&limit=5000&fields=id,name");
    const auto friends = ObjectIn(answer.Raw);
    if (!answer.Error.isEmpty() || !friends) {
        Logger::Error(service + "FetchUserFriends Error Code:" + CodeIn(answer.Raw));
        co_return false;
    }
    std::vector<int64_t> ids;
    for (const JsonValue& each : friends->GetList("data")) {
        // Entries that are not objects are passed over, and the rest of the page still counts.
        if (const auto* player = each.As<JsonObject>())
            ids.push_back(player->GetLong("id"));
    }
    Logger::Info(service + "FetchUserFriends Result => " + QString::number(ids.size()));
    // The player may have signed out during the wait. Storing under an empty id would make
    // `GetRoster` return these friends while nobody is signed in.
    if (const QString userId = UserId(); !userId.isEmpty())
        _friends[userId] = ids;
    co_return true;
}

Task<std::optional<Error>> FacebookService::GetReadPermission(QString permission) {
    const QString what = "GetReadPermission(" + permission + ")";
    if (!_sdk.Token()) {
        Logger::Info(service + what + " Error - FB is not logged in");
        co_return Error{ErrorType::LoginFailed};
    }
    const auto answer = co_await SignIn({permission});
    if (const auto fault = FaultOf(answer, what))
        co_return fault;
    // The token was there before the question, so unlike in `Login` it proves nothing; the content
    // of the answer has to. `FaultOf` has already ruled out a missing answer, so it can be
    // dereferenced.
    if (answer->Raw.isEmpty()) {
        Logger::Error(service + what + " Unknown Error");
        co_return Error{ErrorType::RestError};
    }
    Logger::Info(service + what + " Success");
    co_return std::nullopt;
}

Task<std::optional<Error>> FacebookService::SendAppRequest(QString message, std::vector<int64_t> recipients,
                                                           QString title) {
    Logger::Info(service + "SendAppRequest: " + message);
    // The one wait for the SDK without a time limit: it lasts until the SDK answers.
    const FacebookRequestAnswer answer = co_await _sdk.SendAppRequest(message, std::move(recipients), title);
    if (!answer.Error.isEmpty()) {
        Logger::Error(service + "SendAppRequest Error Code:" + CodeIn(answer.Raw));
        co_return Error{ErrorType::FacebookSdkError, answer.Error};
    }
    if (answer.IsCancelled) {
        Logger::Info(service + "SendAppRequest Cancelled");
        co_return Error{ErrorType::FacebookInviteCancelled};
    }
    // An invitation counts as sent only with both a request id and at least one recipient.
    if (answer.RequestId.isEmpty() || answer.Recipients.isEmpty()) {
        Logger::Error(service + "SendAppRequest Failed");
        co_return Error{ErrorType::FacebookInviteListEmpty};
    }
    co_return std::nullopt;
}

QString FacebookService::GetAccessToken() const { return _sdk.Token() ? _sdk.Token()->Text : ""; }

std::vector<int64_t> FacebookService::GetRoster() const {
    // With nobody signed in the id is empty, no list is stored under it, and the roster is empty.
    const auto friends = _friends.find(UserId());
    return friends == _friends.end() ? std::vector<int64_t>() : friends->second;
}

bool FacebookService::HasPermission(const QString& permission) const {
    return _sdk.Token() && _sdk.Token()->Permissions.contains(permission);
}

// The address carries the app's token: it is for the web client only.
QString FacebookService::GetProfilePictureUrl(const QString& userId, int size) const {
    QUrlQuery query;
    query.addQueryItem("width", QString::number(size));
    query.addQueryItem("height", QString::number(size));
    query.addQueryItem("fields", "picture");
    // App id, bar and client token form the client access token of the Graph API, so the address
    // needs no signed-in player.
    query.addQueryItem("access_token", _settings.AppId + '|' + _settings.ClientToken);
    QUrl url(_settings.GraphUrl + '/' + userId + "/picture");
    url.setQuery(query);
    // Full encoding escapes reserved characters, so the text can go into a request as it is.
    return url.toString(QUrl::FullyEncoded);
}
