#include "fuzz/FuzzTarget.h"
#include "sdk/core/json/Json.h"
#include "sdk/platform/http/LoggableWeb.h"
#include "sdk/platform/service/CorvaneServiceResponse.h"
#include "sdk/platform/service/ServiceClientJwt.h"

FUZZ_TARGET(ServiceAnswer, R"({"success":true,"http_code":200,"data":{"token":["x",{"secret":1}]}})",
            "JWT.eyJhIjoxfQ.eyJleHAiOjE4MDAwMDAwMDB9.x") {
    LoggableWeb::Record(WebResponse{200, {{"Content-Type", "application/json"}}, input});
    if (const JsonValue answer = Json::Deserialize(input); const auto* object = answer.As<JsonObject>())
        CorvaneServiceResponse::Of(*object);
    JwtExpiration(QString::fromUtf8(input));
}
