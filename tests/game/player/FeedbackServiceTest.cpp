#include "game/player/FeedbackService.h"

#include "game/messages/ProfileMessages.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "support/Frames.h"
#include "support/OneServer.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

TEST(FeedbackService, SendsTheLogThatTheServerAsksFor) {
    FrameClock clock;
    QByteArray urls;
    RawServer maker([&](const QByteArray&) { return HttpAnswer(200, urls); });
    urls = R"({"status": 1, "log_upload_url": ")" + maker.Url("/log").toUtf8() + R"(", "screenshot_upload_url": ")"
           + maker.Url("/picture").toUtf8() + R"("})";
    ServerSettings settings;
    settings.WebUrls[Environment::Production] = maker.Url("");
    WebClient client;
    WebService web{client, settings};
    Preferences preferences;
    const DeviceInfo device{preferences, "okey", "1.0.0"};
    OneServer server;
    GameService game;
    FeedbackService feedback(game, web, device, [] { return "a picture"; });
    game.Connect({{"127.0.0.1", server.Port()}});
    Play(100ms);

    const auto sent = [&](bool withPicture) {
        maker.requests.clear();
        AutoFeedbackResponse wanted;
        wanted.UniqueId = "odd game";
        wanted.ScreenshotRequested = withPicture;
        server.Tell(wanted);
        Play(500ms);
        QStringList paths;
        for (const QByteArray& request : maker.requests)
            paths += QString(request).section(' ', 0, 1).section('?', 0, 0);
        return paths;
    };
    EXPECT_EQ(sent(false), QStringList({"POST /feedback/game-log", "PUT /log"}));
    EXPECT_TRUE(maker.requests[0].contains("unique_id=odd%20game&screenshot_available=false"));
    EXPECT_TRUE(maker.requests[1].contains("App Version: v"));
    EXPECT_EQ(sent(true), QStringList({"POST /feedback/game-log", "PUT /log", "PUT /picture"}));
    EXPECT_TRUE(maker.requests[2].endsWith("a picture"));
    urls.replace("status\": 1", "status\": 1, \"unique_id\": \"letter 7\"");
    QByteArray announced;
    server.answer = [&](const Envelope& request) {
        announced = request.Code == AutoFeedbackRequest::Code ? request.Json() : announced;
        return std::vector<Envelope>();
    };
    feedback.Send({"a@example.com", "It hangs", "", false});
    Play(500ms);
    EXPECT_TRUE(announced.contains("letter 7")) << "the game server keeps what it knows of that moment";
    urls = R"({"status": 0})";
    EXPECT_EQ(sent(true), QStringList("POST /feedback/game-log"));
    TakeLog();
}

TEST(FeedbackService, BringsLettersAndGivesTheLogToNobodyElse) {
    FrameClock clock;
    QByteArray answer;
    RawServer maker([&](const QByteArray&) { return HttpAnswer(200, answer); });
    ServerSettings settings;
    settings.WebUrls[Environment::Production] = maker.Url("");
    WebClient client;
    WebService web{client, settings};
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    device.DeviceModel = "model";
    device.OperatingSystem = "system";
    OneServer server;
    GameService game;
    FeedbackService feedback(game, web, device, [] { return QByteArray(); });

    const QByteArray log = maker.Url("/log").toUtf8();
    struct Case {
        QByteArray answer;
        bool isAnonymous;
        bool hasArrived;
        QStringList requests;
    };
    const std::array cases{
        Case{R"({"status": 1, "unique_id": "f1", "log_upload_url": ")" + log + R"("})",
             true,
             true,
             {"POST /feedback/anonymous", "PUT /log"}},
        Case{R"({"status": 1, "log_upload_url": ")" + log + R"("})", false, true, {"POST /feedback", "PUT /log"}},
        Case{R"({"status": 1, "log_upload_url": "http://example.com/log"})", false, true, {"POST /feedback"}},
        Case{R"({"status": 1, "log_upload_url": ""})", false, false, {"POST /feedback"}},
        Case{R"({"status": 0, "log_upload_url": ")" + log + R"("})", false, false, {"POST /feedback"}}};
    for (const Case& each : cases) {
        answer = each.answer;
        maker.requests.clear();
        const Task<bool> sent = feedback.Send({"a@example.com", "It hangs", "a picture", each.isAnonymous});
        Play(500ms);
        EXPECT_EQ(ResultOf(sent), each.hasArrived) << answer.toStdString();
        QStringList paths;
        for (const QByteArray& request : maker.requests)
            paths += QString(request).section(' ', 0, 1).section('?', 0, 0);
        EXPECT_EQ(paths, each.requests) << answer.toStdString();
        EXPECT_EQ(maker.requests[0].contains("screenshot_available"), !each.isAnonymous);
        const QByteArray letter =
            "browser_info=model%20%24system&type=android&email=a%40example.com&user_message=It%20hangs";
        EXPECT_TRUE(maker.requests[0].endsWith(each.isAnonymous ? letter : letter + "&screenshot_available=true"))
            << maker.requests[0].toStdString();
        if (each.requests.size() > 1)
            EXPECT_TRUE(maker.requests[1].contains(")\nIt hangs\n\n\n")) << "the log begins with the player's words";
    }
    TakeLog();
}
