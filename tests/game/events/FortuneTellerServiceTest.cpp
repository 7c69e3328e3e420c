/*
 * Lets a local server carry out a retry but lose its answer, once for each of two outcomes. The
 * service first learns from the details that a game is unfinished, then retries, and must end up
 * with the state the server really holds.
 */
#include "game/events/FortuneTellerService.h"

#include "support/Frames.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

// After a lost answer the details tell whether a game waits, to which the next login leads back.
TEST(FortuneTellerService, KnowsWhetherAGameIsOpenThoughAnAnswerWasLost) {
    FrameClock clock;
    for (const auto& [state, isOpen] :
         {std::pair(UserServerState::OnCooldown, false), {UserServerState::OnPlaying, true}}) {
        auto now = UserServerState::OnRetry;
        const RawServer server([&, state](const QByteArray& request) {
            if (request.contains("/get_summary"))
                return HttpAnswer(200, R"({"current_events": [
                    {"event_name": "fortune_teller", "event_id": 3, "countdown": 600, "am_i_participated": true}]})");
            if (request.contains("/get_details"))
                return HttpAnswer(200, R"({"current_step": 4, "user_state": )" + QByteArray::number(int(now)) + '}');
            // The retry is the request that matches neither path. The state moves before the 500
            // goes out, so the failed answer hides a change that did happen, and a later
            // get_details reports it.
            now = state;
            return HttpAnswer(500);
        });
        ServerSettings settings;
        settings.WebUrls[Environment::Production] = server.Url("");
        WebClient client;
        WebService web{client, settings};
        LoginEvents login;
        FortuneTellerService fortune{login, web};
        const auto summary = fortune.GetSummary();
        const Task<bool> details = fortune.GetDetails();
        Play(1s);
        ASSERT_TRUE(summary.HasEnded() && details.HasEnded() && fortune.HasUnfinishedGame());
        const Task<bool> retried = fortune.Retry();
        Play(1s);
        ASSERT_TRUE(retried.HasEnded());
        // The retry counts as done despite the 500.
        EXPECT_TRUE(ResultOf(retried));
        EXPECT_EQ(fortune.HasUnfinishedGame(), isOpen);
        TakeLog();
    }
}
