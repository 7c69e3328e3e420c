#pragma once

#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/service/ServiceClientBase.h"
#include "sdk/telemetry/TrackRecord.h"

// What became of a request: its records were taken, but for those that are named; the service does not want them; or
// they may be sent again, at once or with the next token.
NAMED_ENUM(TrackOutcome, Taken, GivenUp, Retry, RetryWithNewSession)

// A record that the service has not taken, or all of a group.
struct TrackRefusal {
    QString BatchUuid;
    std::optional<int32_t> Index;
    int32_t ErrorCode = 0;
    QString ErrorMsg;
    bool EventHasBeenLogged = false; // it was kept nevertheless

    bool IsAbout(const TrackRecord& record) const {
        return record.BatchUuid == BatchUuid && (!Index || *Index == record.BatchIndex);
    }
};

struct LogEventsResult {
    TrackOutcome Outcome = TrackOutcome::Taken;
    QString Reason = {}; // of all but a success
    std::vector<TrackRefusal> Refusals = {};
};

// The requests of the telemetry. It keeps nothing: whoever wants his records to arrive uses `BatchedTrackService`.
class TrackServiceJson {
public:
    TrackServiceJson(ServiceClientBase& client, const DeviceInfo& device) : _client(client), _device(device) {}

    Task<LogEventsResult> LogEvents(const std::vector<TrackRecord>& records) {
        return Send(EventsBody(records), records.size());
    }

    std::optional<int64_t> appLoadId; // of now; every request names it

    static LogEventsResult Read(const QByteArray& answer);

private:
    QByteArray EventsBody(const std::vector<TrackRecord>& records) const;
    void AppendStandardMembers(QByteArray& to) const;
    Task<LogEventsResult> Send(QByteArray body, size_t count);

    ServiceClientBase& _client;
    const DeviceInfo& _device;

public:
    Lifetime lifetime;
};
