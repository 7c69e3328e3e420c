#pragma once

class CurrentUser;

// The offer to watch a video and play a game without a stake.
class WatchAndPlayController {
public:
    explicit WatchAndPlayController(const CurrentUser& user);
};
