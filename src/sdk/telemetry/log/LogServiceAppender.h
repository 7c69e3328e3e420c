#pragma once

#include "sdk/core/logging/Config.h"
#include "sdk/core/logging/LogSampler.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/telemetry/log/LogServiceBase.h"

// Brings lines of the SDK's log to the log service, but for those that this itself leads to.
class LogServiceAppender : public Dresk::AppenderBase {
public:
    using EntryModifier = std::function<void(JsonObject& entry)>;

    explicit LogServiceAppender(LogServiceBase& service, double sampleRate = 1);

    void WriteMessage(const Dresk::Line& line) override; // on any thread
    bool UsesStackTraceForLevel(LogLevel level) const override { return level == LogLevel::Error; }

    void AddEntryModifier(EntryModifier modifier) { _modifiers.push_back(std::move(modifier)); }

    static JsonObject Describe(const DeviceInfo& device); // goes along with every request

private:
    void Send(const Dresk::Line& line);

    LogServiceBase& _service;
    Dresk::LogSampler _sampler;
    std::vector<EntryModifier> _modifiers;
    const std::shared_ptr<LogServiceAppender*> _self = std::make_shared<LogServiceAppender*>(this);
};
