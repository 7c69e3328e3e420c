#pragma once

#include "engine/panels/Panels.h"
#include "screens/ads/AdManager.h"

// Without a platform that has ads the game shows none.
class AdsFeature {
public:
    explicit AdsFeature(Client& client) {
        if (AdsPlatform* platform = AdsPlatform::Find())
            _manager = std::make_unique<AdManager>(client, platform->shared_from_this());
    }

    static std::vector<PanelRow> Panels() { return {}; }

private:
    std::unique_ptr<AdManager> _manager;
};
