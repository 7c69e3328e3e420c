/*
 * Checks how YarbService turns questions into requests and answers into typed results, with a
 * client that returns prepared answers and remembers what it was asked. A test sets the answer
 * first, then calls the service, then runs a frame, and only then reads the task. Failures exist
 * on two levels, for the whole call and for a single experiment within a successful one. On top of
 * the service, the tests cover a provider that serves the variables of one experiment as a
 * configuration, and the registration of the service in a builder.
 */
#include "sdk/analytics/YarbService.h"
#include "sdk/analytics/QemDependencyServicesYarb.h"
#include "sdk/analytics/YarbRemoteConfigProvider.h"
#include "sdk/core/storage/Preferences.h"
#include "support/AnsweringClient.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

class YarbServiceTest : public testing::Test {
protected:
    // Needs the platform's answer to be in place already. The frame between the call and the
    // reading lets the task end.
    AssignmentsResult Ask(const YarbQuery& query = {{"a", "b"}}) {
        const auto task = service.Assignments(query);
        Frame();
        return ResultOf(task);
    }

    FrameClock clock;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    AnsweringClient platform;
    YarbService service{platform, device};
};

} // namespace

TEST_F(YarbServiceTest, EachExperimentHasItsOwnOutcome) {
    // One entry for each case: variables of mixed types, a known error, an unknown error, an empty
    // variant, and an element that is no object. The stray 5 doesn't spoil the others.
    platform.Answer(R"({"data": [
        {"experiment": "a", "variant": "v", "eventPayload": "p", "variables": {"x": "1", "y": 2, "z": null}},
        {"experiment": "b", "error": {"code": "VARIANT_NOT_FOUND", "message": "m"}},
        {"experiment": "c", "error": {"code": "NO_SUCH_ERROR", "message": "m"}},
        {"experiment": "d", "variant": "", "variables": {"x": "1"}}, 5]})");
    const AssignmentsResult result = Ask({.Experiments = {"a", "b"}, .Environment = YarbEnvironment::Staging});
    EXPECT_EQ(platform.asked.Uri, "optimize/v3/assignments");
    // Compared as text, so the order of the keys counts too, as do the defaults written for what
    // the query left out.
    EXPECT_EQ(platform.asked.Json, R"({"appId":"5000","clientId":3,"debug":false,"xid":"77","assignments":)"
                                   R"([{"experiment":"a"},{"experiment":"b"}],"environment":"staging",)"
                                   R"("includeGamewideExperiments":false,"attributes":{}})");
    ASSERT_TRUE(result.IsSuccessful());
    const auto& all = result.Value();
    // The number 2 becomes the text "2", and the null variable is left out.
    EXPECT_EQ(all.at("a").Value().Variables, (std::map<QString, QString>{{"x", "1"}, {"y", "2"}}));
    EXPECT_EQ(all.at("a").Value().Payload, "p");
    EXPECT_EQ(all.at("b").Error(), AssignmentError::VariantNotFound);
    // A code that the service doesn't know ends as Unknown for that experiment alone; the call
    // remains a success.
    EXPECT_EQ(all.at("c").Error(), AssignmentError::Unknown);
    // An empty variant brings no variables, even though the answer lists x for it.
    EXPECT_TRUE(all.at("d").Value().Variables.empty());
}

TEST_F(YarbServiceTest, AFailureTellsItsReason) {
    // The text is no exact error name; the reason is found by what it contains.
    platform.Refuse("INVALID_PAYLOAD_ASSIGN");
    EXPECT_EQ(Ask().Error(), YarbServiceError::InvalidPayload) << "the first that it mentions";
    platform.Refuse("SOMETHING");
    EXPECT_EQ(Ask().Error(), YarbServiceError::Unknown);
    platform.answer = ServiceClientResult<QString>(AnsweringClient::Outcome::Failure(TransportError::Timeout));
    EXPECT_EQ(Ask().Error(), YarbServiceError::ImplementationError);
    platform.Answer(R"({"error": {"code": "BAD_GATEWAY", "message": "m"}})");
    EXPECT_EQ(Ask().Error(), YarbServiceError::BadGateway);
    // No data, an entry without its experiment, and an entry with neither variant nor error.
    // Unlike the stray number above, a malformed object fails the whole answer.
    for (const char* garbage : {"{}", R"({"data": [{"variant": "v"}]})", R"({"data": [{"experiment": "a"}]})"}) {
        platform.Answer(garbage);
        EXPECT_EQ(Ask().Info().Message(), "Unexpected response.") << garbage;
    }

    // Cleared because earlier questions left their Uri here. It has to stay empty through the next
    // two, which shows that they fail before a request is made.
    platform.asked = {};
    // The client's own user is 77, as the request in the first test shows, so asking for 5 is
    // refused.
    EXPECT_EQ(Ask({.Experiments = {"a"}, .User = Xid(5)}).Error(), YarbServiceError::InternalError);
    platform.isUser = false;
    EXPECT_EQ(Ask().Error(), YarbServiceError::InternalError);
    EXPECT_TRUE(platform.asked.Uri.isEmpty());
    TakeLog();
}

TEST_F(YarbServiceTest, EventsGoBackWithTheirPayload) {
    platform.Answer(R"({"data": [{"experiment": "a", "success": true},
                                 {"experiment": "b", "success": false, "error": "INVALID_EVENT_PAYLOAD"}]})");
    // The payload "p" is what an assignment carries as eventPayload; it returns under the same
    // key. No environment is given, so production is written.
    const auto task = service.LogEvents({{"a", YarbEventType::Result, "p", {{"k", "v"}}}});
    Frame();
    EXPECT_TRUE(platform.asked.Json.endsWith(R"("environment":"production","events":[{"experiment":"a",)"
                                             R"("type":"result","eventPayload":"p","attributes":{"k":"v"}}]})"));
    // Results are keyed by the experiments in the answer, so "b" is present although only "a" was
    // logged.
    const auto logged = ResultOf(task).Value();
    EXPECT_TRUE(logged.at("a").IsSuccessful());
    EXPECT_EQ(logged.at("b").Error(), LogEventError::InvalidEventPayload);
}

TEST_F(YarbServiceTest, AConfigurationIsFetchedOnceForAllWhoAsk) {
    YarbRemoteConfigProvider provider(service, "a");
    platform.isUser = false;
    // Without a user the task stays pending instead of failing, and is completed later in this
    // test once a user is there.
    const auto first = provider.GetConfig();
    Frame();
    EXPECT_FALSE(first.HasEnded()) << "nobody has logged in";
    TakeLog();
    platform.isUser = true;
    platform.Answer(R"({"data": [{"experiment": "a", "variant": "v", "variables": {"x": "1"}}]})");
    const auto second = provider.GetConfig();
    Frame();
    // Both tasks end with x = "1", and the two texts joined give "11".
    EXPECT_EQ(ResultOf(first)->at("x") + ResultOf(second)->at("x"), "11");
    platform.Refuse("");
    // A new provider, since the first one has its configuration by now. A refusal ends the task
    // with no value and one log entry.
    YarbRemoteConfigProvider refused(service, "a");
    const auto none = refused.GetConfig();
    Frame();
    EXPECT_FALSE(ResultOf(none));
    EXPECT_EQ(TakeLog().size(), 1);
    for (const bool isThere : {true, false}) {
        // The two rounds differ only in whether "variables" is present: an empty object gives an
        // empty configuration, a missing one gives none.
        platform.Answer(QByteArray(R"({"data": [{"experiment": "a", "variant": "v")")
                        + (isThere ? R"(, "variables": {}}]})" : "}]}"));
        YarbRemoteConfigProvider other(service, "a");
        const auto config = other.GetConfig();
        Frame();
        EXPECT_EQ(ResultOf(config).has_value(), isThere) << "an empty configuration is one";
    }
    EXPECT_EQ(TakeLog().size(), 1);
}

TEST(QemDependencyServicesYarb, BringsAllThatTheClientNeeds) {
    const FrameClock clock;
    Qem::Builder builder({.AppId = "app", .AppVersion = "1"});
    builder.Register<QemDependencyServicesYarb>();
    // The addresses are supplied by hand, for Production only, before Build is called.
    builder.Set(
        std::make_shared<ServicesUrls>(ServicesUrls{{{CorvaneServicesEnvironment::Production, "https://s/"}}, {}}));
    EXPECT_TRUE(builder.Build()->Get<YarbService>());
}
