#pragma once

#include "game/foundation/ServerSettings.h"
#include "sdk/platform/http/WebTypes.h"

#include <chrono>

// Everything about a call of the web service that is the same each time. Fields stand in the order in which they are
// sent. `name=value` is always sent so, and `?name` only if the caller gives it. "time" and "timestamp" are the time of
// the call, and "hash" is its signature.
//
// Each call stands beside the records of its answer: those of `StoreRecords.h` in `StoreCalls.h`.
struct WebCall {
    const char* Name;
    WebMethod Method;
    const char* EndPoint;       // "{event_id}" in it takes the field of that name
    const char* Query = "";     // fields of the address
    const char* Form = "";      // fields of the body; those of a GET follow in its address
    const char* Signature = ""; // the fields that are signed, and * for the salt
    ::Salt Salt = Salt::Login;
    bool IsSecret = false; // its answer holds a secret, and is not logged
    std::chrono::seconds Timeout{0};

    // For who has waited long already.
    constexpr WebCall Within(std::chrono::seconds timeout) const {
        WebCall call = *this;
        call.Timeout = timeout;
        return call;
    }
};
