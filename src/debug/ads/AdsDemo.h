#pragma once

#include "debug/ads/AdsMenu.h"

// Shows the ads menu without the game.
class AdsDemo {
public:
    AdsDemo(Panels& panels, AdsPlatform& platform);

private:
    void Start(const AdsPlatform& platform);
    void LogConsents() const;
    void Open();

    MoskManager _ads;
    const AdsGround _ground;
    std::shared_ptr<AdsMenu> _menu;

public:
    Lifetime lifetime;
};
