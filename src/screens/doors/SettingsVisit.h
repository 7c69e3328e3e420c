#pragma once

// What the player sets up for himself. At a table it closes when his turn comes.
struct SettingsVisit {
    using Result = void;
};
