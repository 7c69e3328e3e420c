#pragma once

#include "game/Client.h"
#include "game/connection/GameService.h"
#include "game/foundation/Error.h"
#include "game/player/CurrentUser.h"

struct LoginOutcome {
    std::optional<::Error> Error; // nothing if the player is in
    LoginResponse Login;
    ForceUpdate Update; // a newer version, if there is one
};

// One login, from the device's id to the game server: the sign-in at a network, the web login unless the last one still
// counts, the connection, the player's record, the first loads of the features and the content. The servers have twenty
// seconds; the player may take any time. The server's messages are then held until a screen resumes them.
class LoginFlow {
public:
    LoginFlow(Client& client, LoginType type) : _client(client), _type(type) {}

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
    std::optional<Error> Refused(const WebLoginResponse& answer);
    void Accept(const WebLoginResponse& answer);
    LoginOutcome Fail(const Error& error);
    void Leave();
    bool LeadsToMenu() const;
    QString AccessToken() const;
    void Track() const;
    QString LoginUserId() const;

    Client& _client;
    LoginType _type;
    LoginResponse _login;
    ForceUpdate _update;
    bool _isFresh = false; // there was a web login, and not only what is left of the last one

public:
    Lifetime lifetime;
};
