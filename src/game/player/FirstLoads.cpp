#include "game/player/FirstLoads.h"

#include "sdk/core/tasks/TaskUtil.h"

Task<bool> FirstLoads::Begin() {
    std::vector<Task<bool>> loads;
    for (size_t place = 0; place < _loads.size(); ++place)
        loads.push_back(Run(place));
    const std::vector<bool> loaded = co_await WhenAll(*this, loads);
    co_return std::ranges::find(loaded, false) == loaded.end();
}

void FirstLoads::AskAgain() {
    for (size_t place = 0; place < _loads.size(); ++place) {
        if (_loads[place].HasFailed)
            Run(place);
    }
}

Task<bool> FirstLoads::Run(size_t place) {
    _loads[place].HasFailed = false;
    bool hasLoaded = false;
    try {
        hasLoaded = co_await _loads[place].Ask();
    } catch (const Cancelled&) { // the player has logged out
        co_return false;
    } catch (const std::exception&) {
    }
    _loads[place].HasFailed = !hasLoaded;
    co_return hasLoaded;
}
