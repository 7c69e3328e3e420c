#pragma once

#include "engine/panels/PanelName.h"

// The names of what only testers open. They stand here, because a new name there compiles the whole game anew.
struct TestersPanel {
    static constexpr auto ConsoleSign = static_cast<PanelName>(1100);
    static constexpr auto ConsolePanel = static_cast<PanelName>(1101);
    static constexpr auto ExpressStatistics = static_cast<PanelName>(1102);
    static constexpr auto RankingStudy = static_cast<PanelName>(1103);
};
