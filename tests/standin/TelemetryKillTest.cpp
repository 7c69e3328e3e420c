#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/service/ServiceClient.h"
#include "sdk/telemetry/BatchedTrackService.h"
#include "standin/Standin.h"
#include "standin/desks/TelemetryDesk.h"
#include "support/Frames.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <random>
#include <thread>

namespace {

constexpr auto token = "token";
constexpr int64_t playerId = 77;
constexpr int64_t numbersOfARun = 1'000'000;

// The last report that a client knows to be on its disk. The last line may be half a one.
int64_t LastSafe(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return -1;
    const QByteArrayList lines = file.readAll().split('\n');
    return lines.size() < 2 ? -1 : lines[lines.size() - 2].toLongLong();
}

} // namespace

// The client that is killed: another process, which the next test starts.
TEST(TelemetryKill, DISABLED_Client) {
    const QString folder = qEnvironmentVariable("OKEY_KILL_FOLDER");
    int64_t next = qEnvironmentVariable("OKEY_KILL_FIRST").toLongLong();
    FrameClock clock;
    Preferences preferences(folder + "/device.json");
    DeviceInfo device(preferences, "okey", "1.0.0");
    WebClient web;
    ServiceClient client(web, {.CorvaneAppId = "1", .CorvaneServiceUrl = qEnvironmentVariable("OKEY_KILL_URL")},
                         device.ClientId);
    ReachabilityNetStatus network({});
    TrackServiceJson requests(client, device);
    TrackAppLoadIdProvider loads(preferences, client, device, "1.0.0");
    TrackSettings settings{.FloodTime = 0ms};
    settings.Lane.Interval = 20ms;
    settings.Lane.MaxQueuedJobs = 1'000'000; // on a busy machine much may wait, and the oldest would be dropped
    settings.Lane.MaxStorageUsage = 0;
    BatchedTrackService track(requests, client, network, loads, settings, folder);
    const auto session = std::make_shared<ServiceSession>(Xid(playerId), Snid::CorvaneRegional, Snuid("9"));
    session->SetPlayerId(Pid(playerId));
    session->SetToken(token, QDateTime::currentDateTimeUtc().addDays(1));
    client.SetSession(session);

    QFile told(folder + "/told");
    ASSERT_TRUE(told.open(QFile::Append | QFile::Unbuffered));
    QElapsedTimer time;
    for (time.start();;) {
        if (!qEnvironmentVariableIsSet("OKEY_KILL_LAST")) {
            if (SingleThreadDispatcher::IsQuiet()) // all that was reported is written
                told.write(QByteArray::number(static_cast<qlonglong>(next - 1)) + '\n');
            track.Log(TrackCount{.Counter = "kill", .Value = next++});
        }
        QCoreApplication::processEvents(QEventLoop::AllEvents, 2);
        std::this_thread::sleep_for(1ms); // a report in each frame; without a pause more is reported than ever sent
        clock.Advance(std::chrono::milliseconds(std::max<int64_t>(time.restart(), 1)));
    }
}

// With a network that comes and goes, and a service that fails in all its ways. OKEY_KILLS=200 takes a minute.
TEST(TelemetryKill, NothingIsLostAndNothingCountsTwice) {
    FrameClock clock;
    Standin standin{{}};
    TelemetryDesk& desk = standin.games.Get<TelemetryDesk>();
    Account account;
    JsonObject login{{"corvane", JsonObject{{"xtoken", token}, {"xid", playerId}}}};
    desk.OnWebLogin(account, login);
    const QTemporaryDir folder;
    std::mt19937 random(7);
    const auto chance = [&random](int most) { return std::uniform_int_distribution(0, most - 1)(random); };
    const std::vector<HttpResponse> bad{{503}, {500}, {429}, {403}, {200, "<html>Hotel</html>"}, {0}};
    std::set<int64_t> arrived;
    std::set<int64_t> missing; // they were safe when their client was killed
    size_t safe = 0;
    const Lifetime lifetime;
    desk.recordArrived.Subscribe(lifetime, [&](const JsonObject& record) {
        if (record.GetString("counter") != "kill")
            return;
        arrived.insert(record.GetLong("value"));
        missing.erase(record.GetLong("value"));
    });
    const auto hasAllArrived = [&] { return missing.empty() && desk.Unannounced().empty(); };
    // The network and the service are one way for a moment, and then another.
    QElapsedTimer mood;
    mood.start();
    const auto change = [&] {
        mood.restart();
        standin.web.server.isRefusing = chance(4) == 0;
        desk.nextAnswers.clear();
        if (chance(2) == 0)
            desk.nextAnswers.push_back(bad[static_cast<size_t>(chance(static_cast<int>(bad.size())))]);
    };
    const auto run = [&](int64_t first, int length, bool isLast) {
        QProcess client;
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("OKEY_KILL_FOLDER", folder.path());
        environment.insert("OKEY_KILL_FIRST", QString::number(first));
        environment.insert("OKEY_KILL_URL", standin.servers.PlatformUrl);
        if (isLast)
            environment.insert("OKEY_KILL_LAST", "1");
        client.setProcessEnvironment(environment);
        client.start(QCoreApplication::applicationFilePath(),
                     {"--gtest_also_run_disabled_tests", "--gtest_filter=TelemetryKill.DISABLED_Client"});
        const QFileInfo told(folder.filePath("told"));
        const int64_t before = told.size();
        QElapsedTimer time;
        bool hasBegun = isLast; // a busy computer needs its time to start a process
        for (time.start(); time.elapsed() < (hasBegun ? length : 10'000) && !(isLast && hasAllArrived());) {
            if (!hasBegun && QFileInfo(told.filePath()).size() > before) {
                hasBegun = true;
                time.restart();
            }
            if (!isLast && mood.elapsed() > 20)
                change();
            QCoreApplication::processEvents(QEventLoop::AllEvents, 5);
            std::this_thread::sleep_for(1ms);
        }
        client.kill();
        client.waitForFinished();
        const int64_t last = isLast ? -1 : LastSafe(folder.filePath("told"));
        for (int64_t number = first; number <= last; ++number, ++safe) {
            if (!arrived.contains(number))
                missing.insert(number);
        }
    };
    const int kills = qEnvironmentVariable("OKEY_KILLS", "20").toInt();
    for (int i = 0; i < kills; ++i)
        run(i * numbersOfARun, 100 + chance(300), false);
    standin.web.server.isRefusing = false;
    desk.nextAnswers.clear();
    run(kills * numbersOfARun, 60'000, true);

    EXPECT_GT(safe, 0);
    EXPECT_EQ(missing, std::set<int64_t>());
    EXPECT_EQ(desk.counts["kill"], static_cast<int>(arrived.size())) << "each is known by its group and index";
    EXPECT_EQ(desk.refused, 0);
    EXPECT_LE(desk.records.size(), 1000U) << "the rest is only counted";
    EXPECT_EQ(desk.Unannounced(), std::vector<int64_t>());
}
