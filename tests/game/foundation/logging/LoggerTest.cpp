#include "game/foundation/Logger.h"
#include "game/foundation/logging/FileLogger.h"
#include "sdk/core/logging/Log.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "support/Frames.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>

#include <csignal>

#include <sys/resource.h>

using namespace std::chrono_literals;

namespace {

struct Pages {
    QTemporaryDir folder;
    QDateTime now = QDateTime::fromString("2026-12-22T21:00:00Z", Qt::ISODate);
    LoggerConfig config{.Path = folder.path(),
                        .LogPrefix = "Pellora-",
                        .RotationThreshold = 7,
                        .EncryptionPassword = "sixteen byte key",
                        .InitializationVector = "a starting block",
                        .Now = [this] { return now = now.addMSecs(1); }};

    QStringList Names() const { return QDir(folder.path()).entryList(QDir::Files, QDir::Name); }
    void Write(const QString& name, const QByteArray& content) const {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(content);
    }
};

} // namespace

TEST(LogFiles, GrowAsOneCipherText) {
    Pages log;
    LogFiles files(log.config);
    QByteArray expected;
    for (const int length : {3, 14, 15, 16, 1, 31, 200, 5}) { // around the size of a block
        const QByteArray batch(length, static_cast<char>('a' + length % 26));
        ASSERT_TRUE(files.Append(batch));
        expected += batch + '\n';
        EXPECT_EQ(files.Read(), expected);
    }
    QFile file(log.folder.filePath(log.Names().front()));
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    EXPECT_EQ(file.size(), expected.size() / 16 * 16 + 16);
    EXPECT_FALSE(file.readAll().contains("aaa"));
    EXPECT_FALSE(file.permissions() & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_EQ(LogFiles(log.config).Read(), expected) << "the next start reads them, too";
}

TEST(LogFiles, RotateByDayAndSizeAndForgetTheOldest) {
    Pages log;
    for (int age = 8; age > 0; --age)
        log.Write("Pellora-" + log.now.addDays(-age).toString("yyyyMMdd-HH.mm.ss.zzz") + ".log", {});
    log.Write("Pellora-notadate.log", "x");
    log.Write("other.log", "x");
    LogFiles files(log.config);
    EXPECT_TRUE(TakeLog().join('\n').contains("Error occured while checking a log file"));
    EXPECT_EQ(log.Names().size(), 5 + 1);
    EXPECT_TRUE(log.Names().contains("other.log"));

    const auto newest = [&] { return log.Names().filter("Pellora-2").back(); };
    const QString first = newest();
    files.Append(QByteArray(log.config.MaxFileSize, 'x'));
    EXPECT_EQ(newest(), first);
    files.Append("the file was full");
    const QString second = newest();
    EXPECT_NE(second, first);
    log.now = log.now.addDays(1);
    files.Append("the day was over");
    EXPECT_NE(newest(), second);

    log.config.MaxTotalLogSize = 1'000;
    log.now = log.now.addDays(1);
    files = LogFiles(log.config);
    EXPECT_EQ(files.Read(), "the file was full\nthe day was over\n") << "what is too much goes, and all before it";
    TakeLog();
}

TEST(LogFiles, GoOnAfterADamagedFile) {
    Pages log;
    LogFiles files(log.config);
    files.Append("before");
    const QString damaged = log.Names().back();
    files = LogFiles(log.config);
    log.Write(damaged, QByteArray(20, 'x'));
    log.Write(log.Names().back(), QByteArray(20, 'x'));
    EXPECT_FALSE(files.Append("lost"));
    EXPECT_TRUE(files.Append("after"));
    EXPECT_EQ(files.Read(), "after\n");
    EXPECT_EQ(TakeLog().filter("damaged").size(), 3);
}

TEST(LogFiles, LoseOfACutFileOnlyWhatWasCutOff) {
    Pages log;
    LogFiles files(log.config);
    files.Append("a line that fills more than one block\nand the last one");
    const QByteArray whole = files.Read();
    const QString path = log.folder.filePath(log.Names().back());
    ASSERT_TRUE(QFile::resize(path, QFileInfo(path).size() - 5));
    const QByteArray cut = files.Read();
    EXPECT_EQ(cut, whole.first(whole.size() / 16 * 16));

    QFile file(path); // a power cut may leave zeros at the end
    ASSERT_TRUE(file.open(QFile::Append));
    file.write(QByteArray(32, '\0'));
    file.close();
    EXPECT_EQ(files.Read(), "a line that fills more than one block\n");
    EXPECT_EQ(TakeLog().filter("damaged").size(), 2);
}

TEST(LogFiles, AFullDiskCostsTheNewLinesOnly) {
    for (const char* key : {"sixteen byte key", ""}) {
        Pages log;
        log.config.EncryptionPassword = key;
        LogFiles files(log.config);
        files.Append("before");
        const QStringList names = log.Names();
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit full{.rlim_cur = 40, .rlim_max = before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        for (int i = 0; i < 10; ++i)
            EXPECT_FALSE(files.Append(QByteArray(100, 'x')));
        setrlimit(RLIMIT_FSIZE, &before);
        EXPECT_EQ(log.Names(), names);
        EXPECT_EQ(TakeLog().size(), 10);
        EXPECT_TRUE(files.Append("after"));
        EXPECT_EQ(files.Read(), "before\nafter\n");
    }
}

TEST(FileLogger, WritesEveryLineOfEveryThreadOnceAndInOrder) {
    constexpr int threads = 4;
    constexpr int lines = 25'000;
    Pages log;
    log.config.MaxFileSize = log.config.MaxTotalLogSize = 1'000'000'000;
    FileLogger logger(log.config);
    {
        std::vector<std::jthread> writers;
        for (int thread = 0; thread < threads; ++thread)
            writers.emplace_back([&, thread] {
                for (int line = 0; line < lines; ++line)
                    logger.Write(QByteArray::number(thread) + ' ' + QByteArray::number(line));
            });
    }
    std::array<int, threads> next{};
    for (const QByteArray& line : logger.ReadLogs().split('\n')) {
        if (line.isEmpty())
            continue;
        const auto parts = line.split(' ');
        ASSERT_EQ(parts.size(), 2);
        ASSERT_EQ(parts[1].toInt(), next.at(parts[0].toUInt())++);
    }
    EXPECT_EQ(next, (std::array{lines, lines, lines, lines}));
}

TEST(FileLogger, ASingleLineDoesNotWaitForOthers) {
    Pages log;
    log.config.EncryptionPassword.clear();
    log.config.AutoSaveInterval = 10ms;
    FileLogger logger(log.config);
    logger.Write("the last line before a kill");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return LogFiles::ReadOnly(log.config).startsWith("the last line before a kill\n"); }));
}

TEST(FileLogger, WritesWhatIsLeftAtItsEnd) {
    const Pages log;
    FileLogger(log.config).Write("good night");
    EXPECT_EQ(LogFiles::ReadOnly(log.config).trimmed(), "good night");
}

TEST(FileLogger, CostsTheCallerNoAccessToTheDisk) {
    const auto writes = [] { // of this thread, as the kernel counts them
        QFile file("/proc/thread-self/io");
        EXPECT_TRUE(file.open(QFile::ReadOnly));
        return file.readAll().split('\n').value(3);
    };
    const Pages log;
    FileLogger logger(log.config);
    const QByteArray before = writes();
    for (int line = 0; line < 1'000; ++line)
        logger.Write("a line");
    EXPECT_EQ(writes(), before);
    EXPECT_EQ(logger.ReadLogs().count("a line"), 1'000);
}

TEST(Logger, KeepsLinesTellsListenersAndTakesQtErrors) {
    Pages log;
    log.Write("pellora-20200101.log", "an old log in the clear");
    QStringList heard;
    Logger::Subscribe([&](LogLevel level, const QString& line) {
        heard += NameOf(level) + line.mid(line.indexOf(" | "));
        Logger::Info("from a listener"); // neither told again nor a deadlock
    });
    Logger::InitForGame(log.folder.path(), "key", "a starting block");
    Logger::Debug("left out");
    Logger::Warn("[Rack]::Open no");
    Logger::Log(LogLevel::Error, "WebClient", "failed", "std::runtime_error: why", log.now);
    ::Log<struct LoggedShop>::Info("left out");
    ::Log<struct LoggedShop>::Warn("closed");
    qWarning("only on the console");
    qCritical("Event handler failed");
    qt_message_output(QtCriticalMsg, {}, "of no category");
    const QString text = Logger::ReadLogs();
    Preferences preferences;
    const QByteArray report = Logger::GenerateLogsData("Taş yok", DeviceInfo(preferences, "okey", "1"));
    EXPECT_TRUE(report.startsWith("\n\nDevice Name: ") && report.contains(")\nTaş yok\n\n\n" + text.toUtf8()));
    Logger::Terminate();
    EXPECT_EQ(TakeLog(), QStringList({"only on the console", "Event handler failed", "of no category"}));
    EXPECT_EQ(heard, QStringList({"Info | INFO | ********* APP LAUNCH *********",
                                  "Info | INFO | [Logger]::DeletePlainTextLogs Deleted 1 logs",
                                  "Warn | WARN | [Rack]::Open no",
                                  "Error | ERROR | [WebClient]: failed - with exception: std::runtime_error: why",
                                  "Warn | WARN | [LoggedShop]: closed", "Error | ERROR | Event handler failed",
                                  "Error | ERROR | of no category"}));
    EXPECT_EQ(text.count("\n2"), 13) << text.toStdString();
    EXPECT_TRUE(text.contains("20261222 21:00:00.000 | ERROR | [WebClient]"));

    Logger::Warn("after the end");
    EXPECT_EQ(TakeLog().size(), 1);
}
