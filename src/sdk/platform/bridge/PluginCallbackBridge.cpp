#include "sdk/platform/bridge/PluginCallbackBridge.h"

#include "sdk/core/Guard.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"
#include "sdk/core/util/Preconditions.h"

using BridgeLog = Log<PluginCallbackBridge>;

QByteArray PluginCallbackResult::AsJsonString() const {
    if (!Preconditions::False(Data.IsNull(), "data"))
        return {};
    const auto text = [](const JsonValue& value) { return value.As<QString>() ? value : JsonValue(); };
    return Json::Serialize(JsonObject{{"callbackId", CallbackId}, {"data", text(Data)}, {"error", text(Error)}});
}

std::optional<QString> PluginCallbackBridge::RegisterPluginCallback(const Lifetime& lifetime, Callback callback,
                                                                    bool keepRegisteredOnCallback) {
    if (!Preconditions::NotNull(callback, "callback") || lifetime.HasEnded())
        return std::nullopt;
    const QString id = QString::number(++_lastId);
    if (_callbacks.size() >= MaxCallbacks) {
        BridgeLog::Error("Plugin callback with id: {0} was not registered because maximum number of registered "
                         "callbacks was reached.",
                         id);
        return std::nullopt;
    }
    auto tie = std::make_unique<Lifetime::Tie>(lifetime, [this, id] { _callbacks.erase(id); });
    _callbacks.emplace(id, new PluginCallback{std::move(callback), keepRegisteredOnCallback, std::move(tie)});
    return id;
}

bool PluginCallbackBridge::UnregisterCallback(const QString& callbackId) {
    if (_callbacks.erase(callbackId) > 0)
        return true;
    BridgeLog::Warn("The callback identified by {0} was not found. Did not remove anything.", callbackId);
    return false;
}

void PluginCallbackBridge::InvokeCallback(const QByteArray& rawResponse) {
    const JsonValue value = Json::Deserialize(rawResponse);
    const auto* response = value.As<JsonObject>();
    if (!response)
        return BridgeLog::Error("Could not deserialize to JSON.");
    const auto id = response->Get<QString>("callbackId");
    if (!id)
        return BridgeLog::Error("CallbackId was null.");
    const auto found = _callbacks.find(*id);
    if (found == _callbacks.end()) // what it says may be a receipt, and stays out of the log
        return BridgeLog::Warn("Callback with ID {0} cannot be found. This may have been unregistered purposely, but "
                               "notifying just in case not.",
                               *id);
    const auto callback = found->second; // may unregister itself, and all others
    if (!callback->staysRegistered)
        _callbacks.erase(found);
    const auto part = [&](const char* name) {
        const JsonValue* content = response->Find(name);
        return content ? *content : JsonValue();
    };
    Guarded("Exception in a plugin callback", [&] { callback->callback({*id, part("data"), part("error")}); });
}
