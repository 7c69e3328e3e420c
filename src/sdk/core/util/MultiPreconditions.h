#pragma once

#include "sdk/core/util/Preconditions.h"

// Several soft checks with one message. Each is made and logged, also after a failure:
//
//     MultiPreconditions checks;
//     checks.NotNull(session, "session");
//     checks.NotNullOrEmpty(name, "name");
//     if (!checks.IsSuccessful())
//         return Result<ShopError>::Failure(ShopError::BadArguments, checks.ErrorMessage());
class MultiPreconditions {
public:
    template <class... A> PreconditionsResult True(const A&... check) {
        return CheckForFailure(Preconditions::True(check...));
    }
    template <class... A> PreconditionsResult False(const A&... check) {
        return CheckForFailure(Preconditions::False(check...));
    }
    template <class... A> PreconditionsResult Null(const A&... check) {
        return CheckForFailure(Preconditions::Null(check...));
    }
    template <class... A> PreconditionsResult NotNull(const A&... check) {
        return CheckForFailure(Preconditions::NotNull(check...));
    }
    template <class... A> PreconditionsResult NullOrEmpty(const A&... check) {
        return CheckForFailure(Preconditions::NullOrEmpty(check...));
    }
    template <class... A> PreconditionsResult NotNullOrEmpty(const A&... check) {
        return CheckForFailure(Preconditions::NotNullOrEmpty(check...));
    }

    // Takes over what another check found, without logging it again.
    PreconditionsResult CheckForFailure(const PreconditionsResult& result);

    bool IsSuccessful() const { return _failCount == 0; }
    QString ErrorMessage() const;
    PreconditionsResult AsPreconditionsResult() const {
        return IsSuccessful() ? PreconditionsResult() : PreconditionsResult(ErrorMessage());
    }

private:
    uint32_t _failCount = 0;
    QString _errorMessage; // of the first failures
};
