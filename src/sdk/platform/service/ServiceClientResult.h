#pragma once

#include "sdk/core/util/Result.h"
#include "sdk/platform/http/WebTypes.h"

// Why a call to the maker's service platform failed.
NAMED_ENUM(TransportError, None = 1, Unknown = -1, InternalError = -2, CouldNotSerializeRequest = -3,
           CouldNotDeserializeResponse = -4, Timeout = -5, PreconditionFailed = -6)

// How a call to the platform ended. The server's answer is there also after most failures.
template <class T> class ServiceClientResult : public Result<TransportError, T> {
public:
    explicit ServiceClientResult(const Result<TransportError, T>& outcome, std::optional<WebResponse> response = {},
                                 bool isRetryable = false, WebError webError = WebError::None)
        : Result<TransportError, T>(outcome),
          Response(std::move(response)),
          IsRetryable(isRetryable),
          WebError(webError) {}

    std::optional<WebResponse> Response;
    bool IsRetryable;
    ::WebError WebError; // of the web request behind it

    // The same end with another value or, if there is none, another error.
    template <class U> ServiceClientResult<U> With(const Result<TransportError, U>& outcome) const {
        return ServiceClientResult<U>(outcome, Response, IsRetryable, WebError);
    }

    // The network was the cause, not the platform.
    bool IsNetworkConnectionProblemOrInternetIsUnreachable() const {
        return WebError == ::WebError::NoInternet || WebError == ::WebError::NoDns || WebError == ::WebError::Timeout
               || WebError == ::WebError::NetworkingError;
    }
};
