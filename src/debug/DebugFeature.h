#pragma once

#include "debug/AdPages.h"
#include "debug/FpsOverlay.h"
#include "debug/PaySheet.h"
#include "debug/TilePlayground.h"
#include "debug/console/Console.h"

class Client;

// The tools of testers; the release build leaves them out.
class DebugFeature {
public:
    explicit DebugFeature(Client&) {}

    static std::vector<PanelRow> Panels() {
        return {FpsOverlay::Row(),
                TilePlayground::Row(),
                PaySheet::Row(),
                AdPages::Row(),
                Console::SignRow(),
                ConsoleView::Row(),
                ExpressStatisticsView::Row(),
                ConsolePages::StudyRow()};
    }
};
