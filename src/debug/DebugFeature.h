#pragma once

#include "debug/FpsOverlay.h"
#include "debug/PaySheet.h"
#include "debug/TilePlayground.h"
#include "debug/VideoPlaceholder.h"

class Client;

// What testers see.
class DebugFeature {
public:
    explicit DebugFeature(Client&) {}

    static std::vector<PanelRow> Panels() {
        return {FpsOverlay::Row(), TilePlayground::Row(), PaySheet::Row(), VideoPlaceholder::Row()};
    }
};
