#pragma once

// Before the very first login the player plays a game by hand.
struct FirstGameVisit {
    using Result = bool; // whether he wants to play on at once
};
