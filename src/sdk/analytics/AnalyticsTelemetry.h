#pragma once

#include "sdk/analytics/AnalyticsHooks.h"
#include "sdk/analytics/Histogram.h"
#include "sdk/analytics/SharedState.h"

#include <tuple>

// Measures how long things take and how they end, by name, and reports it ever more rarely:
//
//     const uint32_t flow = telemetry.BeginCodeFlow("login");
//     telemetry.EndCodeFlowWithSuccess(flow, "guest");
//
// The calls of the log service are measured by themselves. An id is never 0.
class AnalyticsTelemetry {
public:
    AnalyticsTelemetry(SharedState& state, AnalyticsHooks& hooks);

    uint32_t BeginRecordedEvent(const QString& eventName, const QString& eventUserData = {}); // 0 if it is refused
    bool EndRecordedEvent(uint32_t id);
    bool OnRecordedEvent(const QString& eventName, const QString& eventUserData, std::chrono::milliseconds duration);

    uint32_t BeginCodeFlow(const QString& codeFlowName, const QString& codeFlowUserData = {});
    bool EndCodeFlowWithSuccess(uint32_t id, const QString& info);
    bool EndCodeFlowWithFailure(uint32_t id, const QString& error);

    void BeginProcessing(); // the game has started
    void OnHeartBeat();
    void OnAppPaused();
    void OnAppResumed();

    // Returns the task itself; its length and its end are reported.
    template <class R> Task<R> WrapWithTelemetry(const QString& method, Task<R> task) {
        if (_state.HasStarted)
            Measure(method, task);
        return task;
    }

private:
    struct Key {
        GamePhase Phase = GamePhase::InGame;
        QString UserData;
        QString Name;
        QString OwnUserData;

        auto Tie() const { return std::tie(Phase, UserData, Name, OwnUserData); }
        bool operator<(const Key& other) const { return Tie() < other.Tie(); }
    };
    struct Begun {
        Key key;
        std::chrono::milliseconds begin{};
        std::chrono::milliseconds away{}; // in the background
        std::chrono::milliseconds pausedAt{};
    };
    struct Limiter { // of the reports
        std::chrono::milliseconds last{};
        double factor = 1;

        bool IsDue(std::chrono::milliseconds interval, double multiplier);
    };
    using Outcome = std::pair<CodeFlowState, QString>;

    Key KeyOf(const QString& name, const QString& ownUserData) const;
    QString PhaseNow(const Key& key) const;
    uint32_t Begin(std::map<uint32_t, Begun>& all, uint32_t& nextId, const char* kind, const Key& key, int32_t limit);
    void AddSample(const Key& key, std::chrono::milliseconds duration);
    void SendRecordedEvents();
    bool EndCodeFlow(uint32_t id, CodeFlowState state, const QString& info, const char* operation);
    void CountOutcome(const Key& key, const Outcome& outcome, bool maySend);
    void SendCodeFlows();
    template <class R> Task<void> Measure(QString method, Task<R> task) {
        const uint32_t flow = BeginCodeFlow(method);
        const uint32_t event = BeginRecordedEvent(method);
        QString failure;
        try {
            const R result = co_await task;
            if (!result.IsSuccessful())
                failure = result.Info().Error().isEmpty() ? "unknown" : result.Info().Error();
        } catch (const Cancelled&) {
            failure = "TaskCanceled";
        } catch (...) {
            failure = "TaskFaulted";
        }
        failure.isEmpty() ? EndCodeFlowWithSuccess(flow, "success") : EndCodeFlowWithFailure(flow, failure);
        EndRecordedEvent(event);
    }

    SharedState& _state;
    AnalyticsHooks& _hooks;
    std::map<uint32_t, Begun> _events;
    std::map<uint32_t, Begun> _flows;
    uint32_t _nextEvent = 1;
    uint32_t _nextFlow = 1;
    std::map<Key, Histogram> _samples;
    std::map<Key, std::map<Outcome, int32_t>> _outcomes;
    Limiter _eventReports;
    Limiter _flowReports;
    std::chrono::milliseconds _lastHeartBeat{};

public:
    Lifetime lifetime;
};
