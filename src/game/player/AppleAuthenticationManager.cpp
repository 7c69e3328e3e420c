#include "game/player/AppleAuthenticationManager.h"

#include "game/foundation/Logger.h"
#include "game/player/OutsideService.h"
#include "sdk/core/tasks/TaskUtil.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr int64_t secondsOfSignIn = 3600;

} // namespace

Task<std::optional<Error>> AppleAuthenticationManager::Login() {
    if (!IsAvailable())
        co_return Error{ErrorType::SiwaCancelled};
    if (TimeUtil::CurrentTimestamp() - _lastLogin > secondsOfSignIn)
        ResetToken();
    if (!UserId().isEmpty()) {
        const auto isKnown = co_await WithTimeout(*this, isAuthorized(UserId()), OutsideService::LongestAnswer);
        if (isKnown.value_or(false))
            co_return std::nullopt;
    }
    ResetToken();
    const auto answer = co_await WithTimeout(*this, signIn(), OutsideService::LongestSignIn);
    const auto signedIn = answer.value_or(Result<ErrorType, AppleCredential>::Failure(ErrorType::SiwaCancelled));
    if (!signedIn.IsSuccessful()) {
        Logger::Info("[AppleSignInIos TrySignInWithApple] Sign in with Apple failed: " + NameOf(signedIn.Error()));
        co_return Error{signedIn.Error()};
    }
    _credential = signedIn.Value();
    _lastLogin = TimeUtil::CurrentTimestamp();
    co_return std::nullopt;
}
