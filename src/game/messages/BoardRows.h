#pragma once

#include <cstdint>

// The client counts the rows of the run grid from 0 to 25 and those of the pair grid from 26 on. The server leaves out
// 38 and 51.
struct BoardRows {
    static constexpr int32_t RunRows = 26;

    static int32_t ToServer(int32_t row) { return row >= 50 ? row + 2 : row >= 38 ? row + 1 : row; }
    static int32_t FromServer(int32_t row) { return row >= 51 ? row - 2 : row >= 38 ? row - 1 : row; }
};
