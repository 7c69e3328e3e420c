#pragma once

// The player's settings. At a table the screen closes when the player's turn comes.
struct SettingsVisit {
    using Result = void;
};
