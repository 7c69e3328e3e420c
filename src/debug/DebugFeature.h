#pragma once

#include "debug/AdPages.h"
#include "debug/FpsOverlay.h"
#include "debug/PaySheet.h"
#include "debug/TilePlayground.h"

class Client;

// What testers see.
class DebugFeature {
public:
    explicit DebugFeature(Client&) {}

    static std::vector<PanelRow> Panels() {
        return {FpsOverlay::Row(), TilePlayground::Row(), PaySheet::Row(), AdPages::Row()};
    }
};
