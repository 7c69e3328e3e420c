#include "sdk/platform/service/ServiceClientBase.h"

Task<ServiceClientResult<JsonObject>> ServiceClientBase::ToJson(Task<ServiceClientResult<QString>> text) {
    using Outcome = Result<TransportError, JsonObject>;
    const ServiceClientResult<QString> result = co_await text;
    if (!result.IsSuccessful())
        co_return result.With(result.Map([](const QString&) { return JsonObject(); }));
    const JsonValue value = Json::Deserialize(result.Value().toUtf8());
    const auto* object = value.As<JsonObject>();
    co_return result.With(object ? Outcome::Success(*object)
                                 : Outcome::Failure(TransportError::CouldNotDeserializeResponse));
}
