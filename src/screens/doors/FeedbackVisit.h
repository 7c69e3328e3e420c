#pragma once

// A letter to support.
struct FeedbackVisit {
    using Result = void;

    bool ShowsTable = true; // attaches a picture of the player's table, if there is one
};
