#pragma once

#include <cstdint>

// Of a text from a server no more is read. A name of a million letters would hold up the screen for seconds.
constexpr uint32_t longestText = 20'000;
