#pragma once

#include "sdk/core/util/MultiPreconditions.h"
#include "sdk/platform/service/ServiceClientBase.h"

// What services check before they ask in somebody's name. Several checks are gathered with
// `MultiPreconditions::CheckForFailure`.
struct ServicesPreconditions {
    static PreconditionsResult HasUserAuth(const ServiceClientBase* client) {
        return Preconditions::True(client && client->HasUserAuth(), "serviceClient has user auth.");
    }
    static PreconditionsResult HasInternalAuth(const ServiceClientBase* client) {
        return Preconditions::True(client && client->HasInternalAuth(), "serviceClient has internal auth.");
    }
    static PreconditionsResult HasUserOrInternalAuth(const ServiceClientBase* client) {
        const auto exists = Preconditions::NotNull(client, "serviceClient");
        return exists ? Preconditions::True(client->HasUserAuth() || client->HasInternalAuth(),
                                            "serviceClient has user or internal auth.")
                      : exists;
    }

    // A player's session is enough; the application names the player (a `Pid` or an `Xid`) for whom it speaks.
    template <class Id>
    static PreconditionsResult HasUserOrInternalAuth(const ServiceClientBase* client, const std::optional<Id>& id) {
        const auto hasAuth = HasUserOrInternalAuth(client);
        if (!hasAuth)
            return hasAuth;
        return client->HasUserAuth() ? Preconditions::Null(id) : Preconditions::NotNull(id);
    }
};
