#pragma once

// A letter to support.
struct FeedbackVisit {
    using Result = void;

    bool ShowsTable = true; // with a picture of the table at which he sits, if there is one
};
