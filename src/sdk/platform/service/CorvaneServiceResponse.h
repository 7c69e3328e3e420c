#pragma once

#include "sdk/core/json/JsonValue.h"

// The envelope in which the platform's services answer. No build uses it yet: it is there for whoever asks these
// services directly.
struct CorvaneServiceResponse {
    int32_t HttpCode = 0; // of the service behind the one that was asked
    int32_t StatusCode = 0;
    JsonValue Data; // of a success, otherwise of an error

    bool IsSuccessful() const { return HttpCode >= 200 && HttpCode <= 299; }

    static CorvaneServiceResponse Of(const JsonObject& answer) {
        CorvaneServiceResponse response{answer.GetInt("http_code"), answer.GetInt("status_code"), {}};
        if (const JsonValue* data = answer.Find(response.IsSuccessful() ? "data" : "error_data"))
            response.Data = *data;
        return response;
    }
};
