#pragma once

#include "sdk/core/Single.h"

#include <algorithm>
#include <functional>
#include <vector>

// What menu and lobby may show a player who comes back to them from a table by his own will. Each room adds its own;
// the first that applies opens.
struct Offer {
    std::function<bool()> Applies;
    std::function<void()> Open;
};

class Offers : public Single<Offers> {
public:
    void Add(Offer offer) { _offers.push_back(std::move(offer)); }

    void Present() const {
        const auto offer = std::ranges::find_if(_offers, [](const Offer& each) { return each.Applies(); });
        if (offer != _offers.end())
            offer->Open();
    }

private:
    std::vector<Offer> _offers;
};
