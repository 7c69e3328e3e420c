#include "game/player/AppleAuthenticationManager.h"

#include "game/foundation/Logger.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr int64_t secondsOfSignIn = 3600;

} // namespace

Task<std::optional<Error>> AppleAuthenticationManager::Login() {
    if (!IsAvailable())
        co_return Error{ErrorType::SiwaCancelled};
    if (TimeUtil::CurrentTimestamp() - _lastLogin > secondsOfSignIn)
        ResetToken();
    if (!UserId().isEmpty() && co_await isAuthorized(UserId()))
        co_return std::nullopt;
    ResetToken();
    const auto signedIn = co_await signIn();
    if (!signedIn.IsSuccessful()) {
        Logger::Info("[AppleSignInIos TrySignInWithApple] Sign in with Apple failed: " + NameOf(signedIn.Error()));
        co_return Error{signedIn.Error()};
    }
    _credential = signedIn.Value();
    _lastLogin = TimeUtil::CurrentTimestamp();
    co_return std::nullopt;
}
