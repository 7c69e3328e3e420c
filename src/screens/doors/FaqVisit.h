#pragma once

// The rules of the game, and answers to frequent questions.
struct FaqVisit {
    using Result = void;
};
