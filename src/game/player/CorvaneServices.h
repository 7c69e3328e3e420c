#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/preferences/SecretBox.h"
#include "game/foundation/web/LoginRecords.h"
#include "game/messages/LoginMessages.h"
#include "game/player/ExperimentService.h"
#include "game/player/LoginEvents.h"

NAMED_ENUM(LegalType, Tos, Pp, All)

// What ties the game to the maker's platform: who the player is there, what its services must know of a login, and what
// the player has accepted.
class CorvaneServices {
public:
    static constexpr auto RequestLocationSettings = "help";
    static constexpr auto RequestLocationGameStart = "gameStart";

    CorvaneServices(LoginEvents& login, ServiceClientBase& client, ExperimentService& experiments, GameService& game,
                    Prefs& prefs, const SecretBox& secrets);

    // The player's id and token there; empty if there are none. Advertisements start with those of the last login.
    QString GetXid() const { return _account.xid > 0 ? QString::number(_account.xid) : QString(); }
    QString GetXToken() const { return _account.xtoken; }
    QString GetXidFromCache() const { return FromCache(xidKey); }
    QString GetXTokenFromCache() const { return FromCache(tokenKey); }

    Task<bool> AcceptLegal(LegalType type, QString requestLocation); // false if the server has not taken note of it

    ::UserLegal UserLegal; // of the last login to the game server

private:
    static constexpr auto xidKey = "XidPrefsKey";
    static constexpr auto tokenKey = "XTokenPrefsKey";

    void OnWebLoginResponseReceived(const WebLoginResponse& login); // also a refused one
    void SetSession(int64_t userId);
    QString FromCache(const char* key) const;

    ServiceClientBase& _client;
    ExperimentService& _experiments;
    GameService& _game;
    Prefs& _prefs;
    const SecretBox& _secrets;
    CorvaneInfo _account;

public:
    Lifetime lifetime;
};
