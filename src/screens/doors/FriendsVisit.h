#pragma once

#include <cstdint>

// The player's friends.
struct FriendsVisit {
    using Result = void;
};

// The chips that they give each other every day.
struct ChipGiftsVisit {
    using Result = void;
    int64_t Collected = 0; // already; they fly with all others when it closes
};

// What the player gets for whom he brings along.
struct InvitationLinkVisit {
    using Result = void;
};

// The best players; in a lobby those of the room, too.
struct LeaderboardVisit {
    using Result = void;
};
