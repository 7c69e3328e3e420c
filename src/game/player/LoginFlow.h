#pragma once

#include "game/connection/GameService.h"
#include "game/player/AgeGateExperiment.h"
#include "game/player/AppleAuthenticationManager.h"
#include "game/player/FacebookManager.h"
#include "game/player/GdprService.h"
#include "game/player/GuestIdentityPlatform.h"
#include "game/player/LoginService.h"

// What a login works with.
struct LoginParts {
    WebService& web;
    GameService& game;
    LoginService& cache;
    CurrentUser& user;
    Prefs& prefs;
    DeviceIdManager& deviceIds;
    const DeviceInfo& device;
    FacebookManager& facebook;
    AppleAuthenticationManager& apple;
    GuestIdentityPlatform& identity;
    GdprService& gdpr;
    AgeGateExperiment& ageGate;

    // Filled by the features that have a part in it.
    std::function<std::vector<Task<bool>>()> firstLoads = [] { return std::vector<Task<bool>>(); };
    std::function<Task<void>()> downloadContent = {};
    std::function<void(const WebLoginResponse&)> onWebLogin = [](const WebLoginResponse&) {}; // also when refused
    std::function<void()> onLogin = [] {};
    std::function<void()> onLogout = [] {};
    std::function<void(const QString& account)> restoreLanguage = [](const QString&) {}; // which he chose here before

    void LogOut() const; // nothing of this player is left for the next one
};

struct LoginOutcome {
    std::optional<::Error> Error; // nothing if the player is in
    LoginResponse Login;
    ForceUpdate Update; // a newer version, if there is one
};

// One login, from the device's id to the game server: the sign-in at a network, the web login unless the last one still
// counts, the connection, the player's record, the first loads of the features and the content. The servers have twenty
// seconds; the player has all the time he needs. The server's messages are then held until a screen resumes them.
class LoginFlow {
public:
    static constexpr auto UserIdKey = "PrefKeyUserId"; // in the preferences: who played last

    LoginFlow(const LoginParts& parts, LoginType type) : _parts(parts), _type(type) {}

    Task<LoginOutcome> Run();

    Event<int> progress; // in percent

private:
    using Step = Task<std::optional<Error>>;

    Step SignIn();
    Step SignInWithFacebook();
    Step RefreshToken();
    Step LogInToServers();
    Step WebLogin();
    Step Connect();
    Step GameLogin();
    Task<void> WaitForLoads();
    Task<bool> HasLoaded(Task<bool> load);
    std::optional<Error> Refused(const WebLoginResponse& answer);
    void Accept(const WebLoginResponse& answer);
    LoginOutcome Fail(const Error& error);
    void Leave();
    QString AccessToken() const;
    void Track() const;
    QString LoginUserId() const;

    const LoginParts& _parts;
    LoginType _type;
    LoginResponse _login;
    ForceUpdate _update;
    bool _isFresh = false; // there was a web login, and not only what is left of the last one

public:
    Lifetime lifetime;
};
