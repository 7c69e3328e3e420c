#pragma once

#include "game/model/CatalogueRecords.h"
#include "game/model/Error.h"
#include "sdk/core/Task.h"

// The social network's own part of a login. Each platform brings one along; without one nobody is signed in there.
struct SocialNetwork {
    struct SignedIn {
        std::optional<::Error> Error;
        FacebookUser User;
        QString AccessToken;
        std::vector<int64_t> Roster; // friends who play, too
    };

    std::function<Task<SignedIn>()> signIn;
    std::function<void()> signOut = [] {};
    bool isReachable = true;
    bool isSignedIn = false;
};
