#pragma once

#include "engine/panels/PanelName.h"

// Names of panels that only testers open. They are not in PanelName.h, because a change there compiles the whole game.
struct TestersPanel {
    static constexpr auto ConsoleSign = static_cast<PanelName>(1100);
    static constexpr auto ConsolePanel = static_cast<PanelName>(1101);
    static constexpr auto ExpressStatistics = static_cast<PanelName>(1102);
    static constexpr auto RankingStudy = static_cast<PanelName>(1103);
};
