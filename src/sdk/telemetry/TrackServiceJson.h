#pragma once

#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/service/ServiceClientBase.h"
#include "sdk/telemetry/TrackReport.h"
#include "sdk/telemetry/TrackSettings.h"

// What became of a request: its records were taken, but for those that are named; the service does not want them; or
// they may be sent again, at once or with the next token.
NAMED_ENUM(TrackOutcome, Taken, GivenUp, Retry, RetryWithNewSession)

// A record that the service has not taken, or all of a group.
struct TrackRefusal {
    QString BatchUuid;
    std::optional<int32_t> Index;
    int32_t ErrorCode = 0;
    QString ErrorMsg;
    bool EventHasBeenLogged = false; // the refused record was kept nevertheless

    bool IsAbout(const TrackRecord& record) const {
        return record.BatchUuid == BatchUuid && (!Index || *Index == record.BatchIndex);
    }
};

struct TrackAnswer {
    TrackOutcome Outcome = TrackOutcome::Taken;
    QString Reason = {}; // of all but a success
    std::vector<TrackRefusal> Refusals = {};
};

// How the service treats what an application reports.
struct AnalyticsFlow {
    QString Name;
    bool IsSandbox = false;
};

// The requests of the telemetry. It keeps nothing: records that must arrive go through `BatchedTrackService`.
class TrackServiceJson {
public:
    TrackServiceJson(ServiceClientBase& client, const DeviceInfo& device,
                     StandardProps playerNames = StandardProps::Draft5)
        : _client(client),
          _device(device),
          _playerNames(playerNames) {}

    Task<TrackAnswer> LogEvents(const std::vector<TrackRecord>& records) { return Send("events", records); }
    Task<TrackAnswer> LogBatch(const std::vector<TrackRecord>& calls) {
        return Send("logBatch", calls);
    } // of legacy calls alone

    // These calls have no queue. A failure is told by its name and the service's words.
    template <class Call> Task<Result<>> Post(const Call& call) { return PostCall(Call::Kind, RecordOf(call)); }
    Task<Result<QString, std::vector<bool>>> LogMulti(std::vector<TrackRecord> calls); // whether each was taken
    Task<Result<QString, std::vector<bool>>> LogMultiCount(std::vector<TrackRecord> counts);
    template <class SendKey> Task<Result<QString, QString>> MakeSendKey(const SendKey& wish) {
        TrackMembers members;
        wish.Fields(members);
        return AskForKey(SendKey::Path, members);
    }
    Task<Result<QString, AnalyticsFlow>> GetAnalyticsFlow(QString appId, bool withSandbox);

    Event<QString> OnCallGenerated; // the kind of a call without a queue

    std::optional<int64_t> appLoadId; // of now; every request names it

    static TrackAnswer Read(const QByteArray& answer, bool isBatchOfCalls = false);

private:
    QByteArray EventsBody(std::vector<TrackRecord> records) const;
    bool IsPlayerKnown() const; // every request names the player
    JsonObject StandardMembers() const;
    Task<TrackAnswer> Send(QString path, std::vector<TrackRecord> records);
    Task<Result<>> PostCall(QString kind, TrackRecord call);
    Task<Result<QString, std::vector<bool>>> AskForFlags(QString path, JsonObject body, size_t count);
    JsonObject Framed(JsonObject body, const QString& kind) const;
    Task<Result<QString, QString>> Ask(QString path, JsonObject body, size_t count);
    Task<Result<QString, QString>> AskForKey(QString path, TrackMembers members);

    ServiceClientBase& _client;
    const DeviceInfo& _device;
    const StandardProps _playerNames;

public:
    Lifetime lifetime;
};
