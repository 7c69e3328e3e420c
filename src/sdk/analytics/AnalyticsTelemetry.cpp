#include "sdk/analytics/AnalyticsTelemetry.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/util/MultiPreconditions.h"

#include <cmath>

using TelemetryLog = Log<AnalyticsTelemetry>;

namespace {

std::chrono::milliseconds Now() { return FrameClock::Instance().Now(); }

// Each bucket is half as long again as the one before.
size_t BucketOf(double milliseconds, const AnalyticsSettings& settings) {
    const double most = std::max(1.0, static_cast<double>(settings.MaxRecordedEventTime.count()));
    return static_cast<size_t>(std::log(std::clamp(milliseconds, 1.0, most))
                               / std::log(settings.RecordedEventTimePowerBase));
}

} // namespace

bool AnalyticsTelemetry::Limiter::IsDue(std::chrono::milliseconds interval, double multiplier) {
    if (Now() - last < interval * factor)
        return false;
    factor *= multiplier;
    last = Now();
    return true;
}

AnalyticsTelemetry::AnalyticsTelemetry(SharedState& state, AnalyticsHooks& hooks) : _state(state), _hooks(hooks) {
    if (!state.Log || !state.Settings.LogServiceAnalyticsRequired)
        return;
    const auto measure = [this](const QString& method, const Task<Result<>>& call) { WrapWithTelemetry(method, call); };
    state.Log->log.BeginLog.Subscribe(lifetime, measure);
    state.Log->log.BeginLogBatch.Subscribe(lifetime, measure);
}

AnalyticsTelemetry::Key AnalyticsTelemetry::KeyOf(const QString& name, const QString& ownUserData) const {
    return {_state.CurrentGamePhase, _state.CurrentUserData, name, ownUserData};
}

// The log service is told the phase in which an entry is written, telemetry the phase that was measured.
QString AnalyticsTelemetry::PhaseNow(const Key& key) const {
    const QString phase = _state.CurrentPhaseText();
    return key.OwnUserData.isEmpty() ? phase : phase + '-' + key.OwnUserData;
}

uint32_t AnalyticsTelemetry::Begin(std::map<uint32_t, Begun>& all, uint32_t& nextId, const char* kind, const Key& key,
                                   int32_t limit) {
    if (!_state.CheckStarted(kind))
        return 0;
    MultiPreconditions checks;
    checks.NotNullOrEmpty(key.Name, "{0}: the name can't be null or empty.", kind);
    checks.True(std::cmp_less(all.size(), limit), "{0}: the limit of {1} has been reached", kind, limit);
    if (!checks.IsSuccessful())
        return 0;
    const uint32_t id = nextId;
    nextId = id == UINT32_MAX ? 1 : id + 1;
    all[id] = {key, Now()};
    return id;
}

uint32_t AnalyticsTelemetry::BeginRecordedEvent(const QString& eventName, const QString& eventUserData) {
    return Begin(_events, _nextEvent, "BeginRecordedEvent", KeyOf(eventName, eventUserData),
                 _state.Settings.TelemetryRecordEventLimit);
}

bool AnalyticsTelemetry::EndRecordedEvent(uint32_t id) {
    const auto found = _events.find(id);
    if (!_state.CheckStarted("EndRecordedEvent")
        || !Preconditions::True(found != _events.end(), "Analytics Telemetry: EndRecordedEvent('unknown')"))
        return false;
    const Begun event = found->second;
    _events.erase(found);
    const auto duration = Now() - event.begin - event.away;
    AddSample(event.key, duration);
    _hooks.RecordedEvent.Raise({event.key.Phase, event.key.UserData, event.key.Name, event.key.OwnUserData, duration});
    return true;
}

bool AnalyticsTelemetry::OnRecordedEvent(const QString& eventName, const QString& eventUserData,
                                         std::chrono::milliseconds duration) {
    if (!_state.CheckStarted("OnRecordedEvent"))
        return false;
    const Key key = KeyOf(eventName, eventUserData);
    AddSample(key, duration);
    _hooks.RecordedEvent.Raise({key.Phase, key.UserData, key.Name, key.OwnUserData, duration});
    return true;
}

void AnalyticsTelemetry::AddSample(const Key& key, std::chrono::milliseconds duration) {
    const AnalyticsSettings& settings = _state.Settings;
    if (!Preconditions::True(std::cmp_less(_samples.size(), settings.TelemetryRecordEventLimit),
                             "The TelemetryRecordEventLimit of {0} has been reached",
                             settings.TelemetryRecordEventLimit))
        return;
    const double milliseconds = static_cast<double>(duration.count());
    const size_t buckets = BucketOf(static_cast<double>(settings.MaxRecordedEventTime.count()), settings) + 1;
    _samples.try_emplace(key, buckets).first->second.Add(BucketOf(milliseconds, settings), milliseconds);
    if (_eventReports.IsDue(settings.SendRecordedEventEvery, settings.SentRecordedEventLimiterMultiplier))
        SendRecordedEvents();
}

// The numbers are taken out first: to send them may measure something again.
void AnalyticsTelemetry::SendRecordedEvents() {
    const std::map<Key, Histogram> samples = _samples;
    for (auto& [key, histogram] : _samples)
        histogram.Clear();
    for (const auto& [key, histogram] : samples) {
        const int64_t count = histogram.Samples();
        if (count == 0)
            continue;
        const auto fastest = [&, &histogram = histogram](int64_t percent) {
            return histogram.MeanOf(histogram.BucketOf(RankOf(percent, count), 0));
        };
        const std::array<std::pair<const char*, double>, 6> values{
            {{"average", std::trunc(histogram.Total() / static_cast<double>(count))},
             {"p50", fastest(50)},
             {"p90", fastest(90)},
             {"p95", fastest(95)},
             {"p99", fastest(99)},
             {"p100", std::trunc(histogram.Max() + 0.5)}}};
        const QString phase = _state.PhaseText(key.Phase, key.UserData);
        if (_state.Log)
            _state.Log->StartBatch();
        for (const auto& [name, value] : values) {
            if (_state.Log) {
                _state.Log->Log(_state.Measurement("performance", "event_" + key.Name + '_' + name, PhaseNow(key),
                                                   {{"frameTime", value}, {"numberOfSamples", count}}));
                continue;
            }
            _state.Track.Log(TrackCount{.Counter = "event",
                                        .Value = static_cast<int64_t>(value),
                                        .Taxonomy = {key.Name, phase, name, QString::number(count), key.OwnUserData},
                                        .Attribute = _state.SessionId});
        }
        if (_state.Log)
            _state.Log->EndBatch();
    }
}

uint32_t AnalyticsTelemetry::BeginCodeFlow(const QString& codeFlowName, const QString& codeFlowUserData) {
    return Begin(_flows, _nextFlow, "BeginCodeFlow", KeyOf(codeFlowName, codeFlowUserData),
                 _state.Settings.TelemetryCodeFlowLimit);
}

bool AnalyticsTelemetry::EndCodeFlowWithSuccess(uint32_t id, const QString& info) {
    return EndCodeFlow(id, CodeFlowState::Success, info, "EndCodeFlowWithSuccess");
}

bool AnalyticsTelemetry::EndCodeFlowWithFailure(uint32_t id, const QString& error) {
    return Preconditions::NotNullOrEmpty(error, "CodeFlowError can't be null or empty.")
           && EndCodeFlow(id, CodeFlowState::Failure, error, "EndCodeFlowWithFailure");
}

bool AnalyticsTelemetry::EndCodeFlow(uint32_t id, CodeFlowState state, const QString& info, const char* operation) {
    if (!_state.CheckStarted(operation))
        return false;
    const auto found = _flows.find(id);
    if (found == _flows.end()) {
        TelemetryLog::Info("Analytics Telemetry: {0}('unknown') was already removed", operation);
        return false;
    }
    const Key key = found->second.key;
    _flows.erase(found);
    CountOutcome(key, {state, info}, true);
    _hooks.CodeFlow.Raise({key.Phase, key.UserData, key.Name, key.OwnUserData, state, info});
    return true;
}

void AnalyticsTelemetry::CountOutcome(const Key& key, const Outcome& outcome, bool maySend) {
    const AnalyticsSettings& settings = _state.Settings;
    if (!Preconditions::True(std::cmp_less(_outcomes.size(), settings.TelemetryCodeFlowLimit),
                             "The TelemetryCodeFlowLimit of {0} has been reached", settings.TelemetryCodeFlowLimit))
        return;
    ++_outcomes[key][outcome];
    if (maySend && _flowReports.IsDue(settings.SendCodeFlowEvery, settings.SentCodeFlowLimiterMultiplier))
        SendCodeFlows();
}

void AnalyticsTelemetry::SendCodeFlows() {
    for (const auto& [key, counts] : std::exchange(_outcomes, {})) {
        int64_t total = 0;
        for (const auto& [outcome, count] : counts)
            total += count;
        const QString phase = _state.PhaseText(key.Phase, key.UserData);
        if (_state.Log)
            _state.Log->StartBatch();
        for (const auto& [outcome, count] : counts) {
            const auto& [state, info] = outcome;
            if (_state.Log) {
                _state.Log->Log(_state.Measurement("performance",
                                                   "codeFlow_" + key.Name + '_' + NameOf(state) + '_' + info,
                                                   PhaseNow(key), {{"frameTime", count}, {"numberOfSamples", total}}));
                continue;
            }
            const QString ending = info.isEmpty() ? NameOf(state) : NameOf(state) + '_' + info;
            _state.Track.Log(TrackCount{.Counter = "code_flow",
                                        .Value = count,
                                        .Taxonomy = {key.Name, phase, ending, QString::number(total), key.OwnUserData},
                                        .Attribute = _state.SessionId});
        }
        if (_state.Log)
            _state.Log->EndBatch();
    }
}

void AnalyticsTelemetry::BeginProcessing() {
    _eventReports = {Now()};
    _flowReports = {Now()};
}

// Drops what was begun and never ends. Of several missing flows only the last one may lead to a report, for all of
// them.
void AnalyticsTelemetry::OnHeartBeat() {
    const AnalyticsSettings& settings = _state.Settings;
    const auto now = Now();
    if (now - _lastHeartBeat < settings.TelemetryHeartBeatPeriod)
        return;
    _lastHeartBeat = now;
    std::vector<Key> leaking;
    std::erase_if(_events, [&](const auto& event) {
        const bool isLeaking = now - event.second.begin - event.second.away >= settings.DiscardRecordedEventAfter;
        if (isLeaking)
            leaking.push_back(event.second.key);
        return isLeaking;
    });
    for (const Key& key : leaking) {
        TelemetryLog::Warn(
            "Recorded event '{0}' was begun but not ended after {1} seconds. Presumed leaking. Discarding.", key.Name,
            settings.DiscardRecordedEventAfter / 1s);
        _hooks.DiscardedRecordedEvent.Raise({key.Phase, key.UserData, key.Name, key.OwnUserData, 0ms, true});
    }
    std::vector<Key> missing;
    std::erase_if(_flows, [&](const auto& flow) {
        const bool isMissing = now - flow.second.begin >= settings.MissingCodeFlowAfter;
        if (isMissing)
            missing.push_back(flow.second.key);
        return isMissing;
    });
    for (const Key& key : missing) {
        TelemetryLog::Warn(
            "Code flow '{0}' was begun but not ended after {1} seconds. State will be marked as missing.", key.Name,
            settings.MissingCodeFlowAfter / 1s);
        CountOutcome(key, {CodeFlowState::Missing, ""}, &key == &missing.back());
        _hooks.MissingCodeFlow.Raise({key.Phase, key.UserData, key.Name, key.OwnUserData, CodeFlowState::Missing, {}});
    }
}

void AnalyticsTelemetry::OnAppPaused() {
    for (auto& [id, event] : _events)
        event.pausedAt = Now();
}

// An event that was begun in the background was away from its own beginning on.
void AnalyticsTelemetry::OnAppResumed() {
    for (auto& [id, event] : _events)
        event.away += Now() - std::max(event.pausedAt, event.begin);
}
