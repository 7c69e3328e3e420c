#include "sdk/core/Traffic.h"

#include <algorithm>
#include <vector>

namespace {

std::vector<bool (*)()>& Watched() {
    static std::vector<bool (*)()> watched; // watches begin before main
    return watched;
}

} // namespace

bool Traffic::Watch(bool (*isQuiet)()) {
    Watched().push_back(isQuiet);
    return true;
}

bool Traffic::IsQuiet() {
    return std::ranges::all_of(Watched(), [](bool (*isQuiet)()) { return isQuiet(); });
}
