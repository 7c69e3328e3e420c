#pragma once

#include "sdk/core/Task.h"

#include <functional>
#include <vector>

// What features ask the web service for after each web login. The menu waits for it for a while; what has failed is
// asked for again when the player is back there.
class FirstLoads {
public:
    void Add(std::function<Task<bool>()> load) { _loads.push_back({std::move(load)}); } // false: it has failed

    Task<bool> Begin(); // true if all have loaded
    void AskAgain();

private:
    struct Load {
        std::function<Task<bool>()> Ask;
        bool HasFailed = false;
    };

    Task<bool> Run(size_t place);

    std::vector<Load> _loads;

public:
    Lifetime lifetime;
};
