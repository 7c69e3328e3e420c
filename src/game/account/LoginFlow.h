#pragma once

#include "game/account/DeviceIdManager.h"
#include "game/account/LoginService.h"
#include "game/account/SocialNetwork.h"
#include "game/foundation/web/WebService.h"
#include "game/protocol/GameService.h"

// What a login works with.
struct LoginParts {
    WebService& web;
    GameService& game;
    LoginService& cache;
    CurrentUser& user;
    Prefs& prefs;
    DeviceIdManager& deviceIds;
    const DeviceInfo& device;
    SocialNetwork& facebook;
    std::function<std::vector<Task<bool>>()> firstLoads = [] { return std::vector<Task<bool>>(); };
    std::function<void(const WebLoginResponse&)> onWebLogin = [](const WebLoginResponse&) {};
};

struct LoginOutcome {
    std::optional<::Error> Error; // nothing if the player is in
    LoginResponse Login;
    ForceUpdate Update; // a newer version, if there is one
};

// One login, from the device's id to the game server: the web login, unless the last one still counts, the connection,
// the player's record, and the first loads of the features. It ends within twenty seconds, or tells why not. The
// server's messages are then held until a screen resumes them.
class LoginFlow {
public:
    LoginFlow(const LoginParts& parts, LoginType type) : _parts(parts), _type(type) {}

    Task<LoginOutcome> Run();

    Event<int> progress; // in percent

private:
    Task<std::optional<Error>> SignIn();
    Task<std::optional<Error>> RefreshToken();
    Task<std::optional<Error>> WebLogin();
    Task<std::optional<Error>> Connect();
    Task<std::optional<Error>> GameLogin();
    Task<void> WaitForLoads();
    Task<LoginOutcome> TryAll();
    std::optional<Error> Refused(const WebLoginResponse& answer);
    void Accept(const WebLoginResponse& answer);
    LoginOutcome Fail(const Error& error);
    QString LoginUserId() const;

    const LoginParts& _parts;
    LoginType _type;
    QString _accessToken;
    std::vector<int64_t> _roster;
    LoginResponse _login;
    ForceUpdate _update;

public:
    Lifetime lifetime;
};
