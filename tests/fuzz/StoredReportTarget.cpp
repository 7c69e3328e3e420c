#include "fuzz/FuzzTarget.h"
#include "sdk/telemetry/TrackJobSerializer.h"

// A file that was cut off, or that an older version has written.
FUZZ_TARGET(StoredReport, R"("level":3,"tag":1,level|v1)", R"({"eventName":"a","trackEvent":"\"a\":1"},|v2)") {
    const auto record = TrackJobSerializer::Deserialize(QString::fromUtf8(input));
    if (record && TrackJobSerializer::Deserialize(TrackJobSerializer::Serialize(*record)) != record)
        qFatal("A report changes while it waits");
}
