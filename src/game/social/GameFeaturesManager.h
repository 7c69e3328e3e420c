#pragma once

#include "game/foundation/web/EventRecords.h"
#include "game/player/LoginEvents.h"

class SocialPackageManager;
class WebService;

// What the server has granted or sold to the player for a time. The Social Pack has a manager of its own.
class GameFeaturesManager {
public:
    GameFeaturesManager(LoginEvents& login, WebService& web, SocialPackageManager& package);

    Task<bool> FetchGameFeaturesAsync(); // false: all is as it was

    const ::DailyBonusExtraChipPackage& DailyBonusExtraChipPackage() const { return _bonusPackage; } // or an empty one

private:
    WebService& _web;
    SocialPackageManager& _package;
    ::DailyBonusExtraChipPackage _bonusPackage;

public:
    Lifetime lifetime;
};
