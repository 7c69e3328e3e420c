#include "fuzz/FuzzTarget.h"

std::vector<FuzzTarget>& FuzzTarget::All() {
    static std::vector<FuzzTarget> all;
    return all;
}

bool FuzzTarget::Add(FuzzTarget target) {
    All().push_back(std::move(target));
    return true;
}
