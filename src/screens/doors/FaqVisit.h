#pragma once

// The rules of the game and what players often ask.
struct FaqVisit {
    using Result = void;
};
