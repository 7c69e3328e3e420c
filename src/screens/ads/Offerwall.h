#pragma once

#include "game/Client.h"
#include "game/store/TapjoyManager.h"
#include "sdk/ads/MoskManager.h"

// The wall of offers. It is told the player's consent and id after each web login and before each opening. Without a
// player it stays closed.
class Offerwall {
public:
    Offerwall(Client& client, AdsPlatform& platform, MoskManager& ads);

    Task<bool> Connect(); // once the ads know the player: else the former player's consent is told with the new id

private:
    Task<OfferwallEnd> Show(PlacementType placement, std::function<void()> onShown);
    Task<bool> Prepare(QString placement);
    void TellConsent();
    Task<bool> Ask(QString method, QString argument, QString good, QString bad);

    Client& _client;
    AdsPlatform& _platform;
    const MoskManager& _ads;
    QString _player;               // the id that the wall knows
    bool _isSubjectToGdpr = false; // as the wall was told
    int _openings = 0;             // so far
    int _open = 0;                 // number of the opening under way; 0 for none

public:
    Lifetime lifetime;
};
