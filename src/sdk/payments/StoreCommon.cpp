#include "sdk/payments/StoreCommon.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"

using StoreLog = Log<StoreCommon>;

QString StoreCommon::TextOf(const JsonValue& value) { return QString::fromUtf8(Json::Serialize(value)); }

QString StoreCommon::GetCallbacksInString() {
    using Callback = void (StoreCommon::*)(const JsonObject& reply);
    static constexpr std::array<Callback, 7> callbacks{&StoreCommon::OnInitialization, &StoreCommon::OnGetProducts,
                                                       &StoreCommon::OnPurchase,       &StoreCommon::OnRestorePurchase,
                                                       &StoreCommon::OnFinishPurchase, &StoreCommon::OnNativeLog,
                                                       &StoreCommon::OnGetUserData};
    QStringList ids;
    for (const Callback callback : callbacks) {
        const auto answer = [this, callback](const PluginCallbackResult& result) {
            if (const auto reply = Merged(result))
                return (this->*callback)(*reply);
            StoreLog::Error("The store's answer is no JSON object. code=invalid_response_data");
            if (callback == &StoreCommon::OnPurchase)
                reported.Raise({}); // it may be paid
        };
        ids += _bridge.RegisterPluginCallback(lifetime, answer, true).value_or("");
    }
    return ids.join('|');
}

std::optional<JsonObject> StoreCommon::Merged(const PluginCallbackResult& result) {
    const auto parsed = [](const JsonValue& part) {
        const auto* text = part.As<QString>();
        return text ? Json::Deserialize(text->toUtf8()) : JsonValue();
    };
    auto merged = parsed(result.Data).To<JsonObject>();
    const JsonValue error = parsed(result.Error);
    if (!merged || !error.As<JsonObject>())
        return merged;
    for (const auto& [name, value] : error.As<JsonObject>()->Members()) {
        if (merged->Contains(name))
            StoreLog::Error("GetMergedDataErrorDictionary founds equal key: {0}", name);
        else
            (*merged)[name] = value;
    }
    return merged;
}

QString StoreCommon::GetNativeLogCodeMessage(int32_t code) const {
    return GetMessageForNativeLogCode(code) + " ResponseCode=" + QString::number(code);
}

void StoreCommon::OnNativeLog(const JsonObject& reply) {
    const int32_t code = reply.GetInt("logCode");
    const int32_t level = reply.GetInt("logLevel");
    if (code == 0)
        return StoreLog::Warn("OnNativeLogCallback:: the answer does not contain required key logCode");
    if (level < static_cast<int32_t>(LogLevel::Trace) || level > static_cast<int32_t>(LogLevel::Error))
        return StoreLog::Warn("OnNativeLogCallback:: invalid log level {0}", level);
    StoreLog::Write(static_cast<LogLevel>(level), "OnNativeLogCallback:: {0}: {1}",
                    reply.GetString("logTag", "UndefinedTag"), GetNativeLogCodeMessage(code));
}
