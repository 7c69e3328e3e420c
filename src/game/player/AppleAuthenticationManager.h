#pragma once

#include "game/foundation/Error.h"
#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"

#include <functional>

struct AppleCredential {
    QString UserId;
    QString IdToken; // for the web login
};

// Sign in with Apple, where the platform has it. A player who has done so within the last hour is not asked again.
class AppleAuthenticationManager {
public:
    // Set by the platform.
    std::function<Task<Result<ErrorType, AppleCredential>>()> signIn;
    std::function<Task<bool>(QString userId)> isAuthorized; // whether that sign-in still holds

    bool IsAvailable() const { return signIn != nullptr; }
    const QString& UserId() const { return _credential.UserId; }
    const QString& GetIdToken() const { return _credential.IdToken; }

    Task<std::optional<Error>> Login();
    void ResetToken() { _credential = {}; } // also when the platform revokes it

private:
    AppleCredential _credential;
    int64_t _lastLogin = 0;

public:
    Lifetime lifetime;
};
