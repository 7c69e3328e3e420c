#include "game/account/LoginFlow.h"

#include "game/foundation/Logger.h"
#include "game/model/BuildInfo.h"
#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr auto longestLogin = 20s;
constexpr auto longestLoads = 20s;
constexpr int32_t deviceType = 1; // "android"
constexpr auto userIdKey = "PrefKeyUserId";
constexpr auto facebookIdKey = "PrefKeyFbUserId";
constexpr auto facebookIdBackupKey = "PrefKeyFbUserIdBackup";

} // namespace

Task<LoginOutcome> LoginFlow::Run() {
    const auto outcome = co_await WithTimeout(*this, TryAll(), longestLogin);
    if (!outcome)
        co_return Fail({ErrorType::LoginTimeout});
    if (outcome->Error)
        co_return Fail(*outcome->Error);
    co_await WaitForLoads();
    if (!_parts.game.IsConnected()) // lost meanwhile
        co_return Fail({ErrorType::Default, Localization::Localized("connection_lost_message")});
    _parts.game.OnLoggedIn();
    Logger::Info("[LoginFlowCommand]::OnCommandSucceeded");
    co_return *outcome;
}

Task<LoginOutcome> LoginFlow::TryAll() {
    for (auto step : {&LoginFlow::SignIn, &LoginFlow::RefreshToken, &LoginFlow::WebLogin, &LoginFlow::Connect,
                      &LoginFlow::GameLogin}) {
        if (const auto error = co_await (this->*step)())
            co_return LoginOutcome{*error, {}, _update};
    }
    co_return LoginOutcome{std::nullopt, _login, _update};
}

LoginOutcome LoginFlow::Fail(const Error& error) {
    lifetime.End(); // what still comes, comes too late
    _parts.cache.ClearCache();
    _parts.user.Logout();
    _parts.game.SilentDisconnect();
    return {error, {}, _update};
}

Task<std::optional<Error>> LoginFlow::SignIn() {
    if (_type != LoginType::Facebook || !_parts.facebook.isReachable || !_parts.facebook.signIn)
        co_return std::nullopt;
    progress.Raise(5);
    const SocialNetwork::SignedIn signedIn = co_await _parts.facebook.signIn();
    if (signedIn.Error)
        co_return signedIn.Error;
    _parts.user.UserId = QString::number(signedIn.User.UserId);
    _parts.user.Name = signedIn.User.Name;
    _parts.user.Email = signedIn.User.Email;
    _accessToken = signedIn.AccessToken;
    _roster = signedIn.Roster;
    progress.Raise(25);
    co_return std::nullopt;
}

// While the social network is out of reach, the id of the last login through it stands for the player.
QString LoginFlow::LoginUserId() const {
    if (_type != LoginType::Facebook || _parts.facebook.isReachable)
        return _parts.user.UserId;
    return _parts.prefs.GetString(facebookIdKey, _parts.prefs.GetString(facebookIdBackupKey, "0"));
}

Task<std::optional<Error>> LoginFlow::RefreshToken() {
    if (_type != LoginType::Facebook)
        co_return std::nullopt;
    const QString uid = LoginUserId();
    const auto stored = _parts.cache.GetFPT(uid);
    const bool isComplete = stored && !stored->Secret.isEmpty() && !stored->Token.isEmpty();
    WebFields fields{{"uid", uid}, {"device_id", _parts.deviceIds.DeviceId()}, {"device_type", BuildInfo::ClientOs}};
    if (isComplete) {
        fields.emplace_back("secret", stored->Secret);
        fields.emplace_back("token", stored->Token);
    } else {
        fields.emplace_back("access_token", _accessToken);
    }
    const auto answer =
        co_await _parts.web.Ask<FPTResponse>(isComplete ? WebCalls::FPTRefresh : WebCalls::FPT, std::move(fields));
    if (!answer)
        co_return Error{ErrorType::RestError};
    if (answer->error_code == 0) {
        _parts.cache.SaveFPT({uid, answer->token, answer->secret});
        co_return std::nullopt;
    }
    if (answer->IsTokenInvalid())
        _parts.cache.ClearFPT(uid);
    co_return Error{ErrorType::LoginFailed, Localization::Localized("default_error_message")};
}

Task<std::optional<Error>> LoginFlow::WebLogin() {
    if (!_parts.cache.GetLoginData().Hash.trimmed().isEmpty())
        co_return std::nullopt;
    WebFields fields{{"device_id", _parts.deviceIds.DeviceId()},
                     {"device_type", BuildInfo::ClientOs},
                     {"version", BuildInfo::BuildNumber()},
                     {"uid", LoginUserId()},
                     {"onesignal_player_id", ""},
                     {"login_type", LoginTypeUtils::Value(_type)},
                     {"device_token", ""},
                     {"lang", LanguagesExtension::GetLanguageCode(Localization::CurrentLanguage())}};
    if (_type == LoginType::Apple)
        fields.emplace_back("identity_token", "");
    if (_type == LoginType::Facebook) {
        fields.emplace_back("access_token", _accessToken);
        if (const auto token = _parts.cache.GetFPT(LoginUserId()))
            fields.emplace_back("fpt", token->Token);
    }
    const auto answer = co_await _parts.web.Ask<WebLoginResponse>(WebCalls::WebLogin, std::move(fields));
    if (!answer)
        co_return Error{ErrorType::RestError};
    progress.Raise(50);
    _parts.onWebLogin(*answer);
    if (const auto refused = Refused(*answer))
        co_return refused;
    Accept(*answer);
    co_return std::nullopt;
}

std::optional<Error> LoginFlow::Refused(const WebLoginResponse& answer) {
    if (answer.status)
        return answer.gdpr.current_status >= 1 ? std::optional(Error{ErrorType::GdprNotCompliant}) : std::nullopt;
    if (answer.reason == "EXPIRED_FIRST_PARTY_TOKEN" || answer.reason == "INVALID_FIRST_PARTY_TOKEN") {
        Logger::Error("[LoginCommand] FPT Failure: " + answer.reason);
        _parts.cache.ClearFPT(LoginUserId());
    }
    const ErrorType type = !answer.show_data_request_url ? ErrorType::RestError
                           : answer.code == 12           ? ErrorType::RestrictedDevice
                           : answer.code == 13           ? ErrorType::FacebookLimitError
                                                         : ErrorType::RestError;
    return Error{type, answer.message};
}

void LoginFlow::Accept(const WebLoginResponse& answer) {
    _parts.cache.SetLoginData({answer.user.uid, answer.hash, answer.assets.gift.hash, answer.assets.achievement.hash,
                               answer.assets.frame.hash, answer.servers, answer.is_new_user, answer.configs, _type,
                               answer.corvane.xid});
    if (answer.user.uid != 0) {
        _parts.user.UserId = QString::number(answer.user.uid);
        _parts.user.Level = answer.user.level;
        _parts.user.IpAddress = answer.client_info.ip;
        _parts.user.LoginType = LoginTypeUtils::TypeForValue(answer.user.type);
    }
    _parts.web.SetWebToken(answer.web_token);
    _parts.prefs.SetString(userIdKey, _parts.user.UserId);
    if (_type == LoginType::Facebook) {
        _parts.prefs.SetString(facebookIdKey, _parts.user.UserId);
        _parts.prefs.SetString(facebookIdBackupKey, _parts.user.UserId);
    }
    _update = answer.new_version;
}

Task<std::optional<Error>> LoginFlow::Connect() {
    std::vector<GameServerAddress> servers;
    for (const GameServerInfo& server : _parts.cache.GetLoginData().GameServers)
        servers.push_back({server.host, server.port});
    TaskSource<bool> connected;
    Lifetime waiting;
    _parts.game.OnConnected.Subscribe(waiting, [&] { connected.Set(true); });
    _parts.game.OnConnectionFailed.Subscribe(waiting, [&] { connected.Set(false); });
    const Task<bool> end = connected.GetTask();
    _parts.game.Connect(servers);
    if (!co_await end)
        co_return Error{ErrorType::Default};
    progress.Raise(90);
    co_return std::nullopt;
}

Task<std::optional<Error>> LoginFlow::GameLogin() {
    const LoginData& data = _parts.cache.GetLoginData();
    LoginRequest request;
    request.Name = _parts.user.Name;
    request.UserId = data.UserId;
    request.Roster = _roster;
    request.Hash = data.Hash;
    request.DeviceId = _parts.deviceIds.DeviceId();
    request.DeviceType = deviceType;
    request.Version = BuildInfo::Version();
    request.OsVersion = _parts.device.OperatingSystemVersion.majorVersion();
    request.VersionNumber = BuildInfo::BuildNumber();
    request.Locale = DeviceInfo::LocaleCode().startsWith("tr") ? "tr" : "en";
    request.ConnectionType =
        QString("NETWORK(%1),CARRIER(%2)").arg(DeviceInfo::ConnectionType(), _parts.device.CarrierName);

    _parts.game.Clear();
    TaskSource<std::optional<Error>> answered;
    Lifetime waiting;
    _parts.game.On<LoginResponse>(waiting, [&](const LoginResponse& login) {
        _login = login;
        _parts.game.Pause(); // until the screens are there
        answered.Set(login.Success() ? std::nullopt : std::optional(Error{ErrorType::LoginFailed}));
    });
    _parts.game.On<BanResponse>(
        waiting, [&](const BanResponse& ban) { answered.Set(std::optional(Error{ErrorType::Ban, ban.Message})); });
    const Task<std::optional<Error>> end = answered.GetTask();
    _parts.game.Send(request);
    if (const auto error = co_await end)
        co_return error;
    _parts.user.Become(_login);
    _parts.user.Config = _login.UserConfig;
    co_return std::nullopt;
}

// Only with a fresh web login: after a short absence they are still there. What is late counts as absent.
Task<void> LoginFlow::WaitForLoads() {
    TaskRace<std::vector<bool>> end;
    end.Add(WhenAll(*this, _parts.firstLoads()), 0);
    end.Expire(longestLoads);
    co_await end.Winner();
}
