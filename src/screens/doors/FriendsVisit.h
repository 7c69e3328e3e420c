#pragma once

#include <cstdint>

// The player's friends.
struct FriendsVisit {
    using Result = void;
};

// The chips that friends give each other every day.
struct ChipGiftsVisit {
    using Result = void;
    int64_t Collected = 0; // chips that were collected before; they fly with all others when the screen closes
};

// The reward for inviting friends by a link.
struct InvitationLinkVisit {
    using Result = void;
};

// The best players; in a lobby also those of the room.
struct LeaderboardVisit {
    using Result = void;
};
