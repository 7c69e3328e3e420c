#pragma once

#include "sdk/core/Lifetime.h"
#include "sdk/core/json/JsonValue.h"

#include <functional>
#include <map>

// What a native plugin answered.
struct PluginCallbackResult {
    QString CallbackId;
    JsonValue Data;
    JsonValue Error;

    bool HasError() const { return !Error.IsNull(); }
    QByteArray AsJsonString() const; // only data and errors that are texts; empty without data
};

// Native plugins (the store, a browser's sockets) answer here. A request takes the id of a callback along, and the
// answer names it:
//
//     const auto id = bridge.RegisterPluginCallback(lifetime, [this](const auto& result) { Show(result); });
//     plugin.AskForPrices(PluginCallbackBridge::EngineObjectName, *id);
//
// Plugins live on the main thread, or post their answers there.
class PluginCallbackBridge {
public:
    using Callback = std::function<void(const PluginCallbackResult&)>;

    static constexpr auto EngineObjectName = "PluginCallbackBridge"; // the address for the plugins
    static constexpr size_t MaxCallbacks = 1024;

    PluginCallbackBridge() = default;
    PluginCallbackBridge(const PluginCallbackBridge&) = delete;
    PluginCallbackBridge& operator=(const PluginCallbackBridge&) = delete;

    // For one answer, or for all until it is taken back. No id if too many wait already.
    std::optional<QString> RegisterPluginCallback(const Lifetime& lifetime, Callback callback,
                                                  bool keepRegisteredOnCallback = false);
    bool UnregisterCallback(const QString& callbackId); // false if it is not there

    // The answer as JSON: {"callbackId":"1","data":…,"error":…}.
    void InvokeCallback(const QByteArray& rawResponse);

private:
    struct PluginCallback {
        Callback callback;
        bool staysRegistered;
        std::unique_ptr<Lifetime::Tie> tie;
    };

    int64_t _lastId = 0;
    std::map<QString, std::shared_ptr<PluginCallback>> _callbacks;
};
