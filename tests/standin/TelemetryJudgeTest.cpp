#include "standin/platform/TelemetryJudge.h"
#include "sdk/core/json/Json.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"
#include "sdk/telemetry/TrackCalls.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

// As the client sends it.
JsonObject Sent(const TrackRecord& record) {
    JsonObject sent = record.Members();
    sent["telvoEvent"] = record.IsCall ? record.EventName : record.EventName + '.' + record.EventVersion;
    sent["index"] = 0;
    return sent;
}

} // namespace

TEST(TelemetryJudge, KnowsTheMembersOfEachReport) {
    EXPECT_EQ(TelemetryJudge::FaultOf(Sent(RecordOf(TrackCount{.Counter = "c"}))), "");
    EXPECT_EQ(TelemetryJudge::FaultOf(Sent(RecordOf(TrackMessageClick{.TargetPlayerId = 3}))), "");
    EXPECT_EQ(TelemetryJudge::FaultOf(Sent(RecordOf(TelvoPlayerDemographics{.Age = 17, .FirstName = ""}))), "");
    EXPECT_EQ(TelemetryJudge::FaultOf(Sent(TrackEventBuilder("count.new", "1.0.0").Datum("any", 1).Build())), "");
    const JsonObject good = Sent(RecordOf(TelvoTermsOfService{.Action = TelvoTermsOfService::EAction::View}));
    const std::vector<std::pair<QString, JsonValue>> faults{{"telvoEvent", "count.terms_of_service.2.0.0"},
                                                            {"telvoEvent", "other"},
                                                            {"kingdom", 7},
                                                            {"milestone", "x"},
                                                            {"clientDeviceTs", 1'700'000},
                                                            {"playerId", true}};
    for (const auto& [key, value] : faults) {
        JsonObject bad = good;
        bad[key] = value;
        EXPECT_NE(TelemetryJudge::FaultOf(bad), "") << key.toStdString();
    }
    for (const auto& [text, isRepeated] : {std::pair<QByteArray, bool>{R"({"a":":\":","b":[{"a":1}]})", false},
                                           {R"({"a":1,"b":[{"a":1,"a":1}]})", true}})
        EXPECT_EQ(TelemetryJudge::HasRepeatedMembers(text, Json::Deserialize(text)), isRepeated) << text.toStdString();
}
