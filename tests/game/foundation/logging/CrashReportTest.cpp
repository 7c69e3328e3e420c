#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "game/foundation/logging/CrashFiles.h"
#include "game/foundation/logging/LoggerConfig.h"
#include "sdk/core/Event.h"
#include "support/Frames.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <csignal>

#include <sys/wait.h>
#include <unistd.h>

namespace {

QStringList Reports(const QTemporaryDir& folder) { return QDir(folder.path()).entryList(QDir::Files, QDir::Name); }

QByteArray LastReport(const QTemporaryDir& folder) {
    QFile file(folder.filePath(Reports(folder).value(Reports(folder).size() - 1)));
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

int WithoutEnd(int depth) {
    volatile char room[1024]{}; // the compiler would leave out a plain one
    return depth < 0 ? 0 : WithoutEnd(depth + 1) + room[depth % 2];
}

struct Crash {
    const char* report;
    int signal;
    void (*happen)();
};

} // namespace

TEST(CrashReports, TellWhatWasThrownAndWhatLedUpToIt) {
    const QTemporaryDir folder;
    CrashReportService::LogException(std::make_exception_ptr(std::runtime_error("for nobody yet")));
    CrashReportService::Init(std::make_unique<CrashFiles>(folder.path()));
    CrashReportService::SetUser("42");
    EXPECT_TRUE(Reports(folder).isEmpty());
    Event<> event;
    const Lifetime lifetime;
    event.Subscribe(lifetime, [] { throw std::runtime_error("no such tile"); });
    event.Raise();
    const QByteArray report = LastReport(folder);
    EXPECT_TRUE(report.startsWith("=== std::runtime_error: no such tile\nv1")) << report.toStdString();
    EXPECT_TRUE(report.contains("user 42\n"));
    for (int i = 0; i < 100; ++i)
        event.Raise();
    EXPECT_EQ(LastReport(folder).count("no such tile"), 20);
    EXPECT_EQ(TakeLog().size(), 101);
}

TEST(CrashReports, HoldWhatTheLogHasSaid) {
    const QTemporaryDir logs;
    const QTemporaryDir folder;
    Logger::Init({.Path = logs.path()});
    CrashReportService::Init(std::make_unique<CrashFiles>(folder.path()));
    CrashReportService::SetUser("42");
    Logger::Info("[Rack]::Open 14 tiles");
    CrashReportService::LogException(std::make_exception_ptr(std::runtime_error("no such tile")));
    Logger::Terminate();
    const QByteArray report = LastReport(folder);
    const QString run = QString("v%1(%2), user 42\n").arg(BuildInfo::Version(), BuildInfo::BuildNumber());
    EXPECT_TRUE(report.startsWith("=== std::runtime_error: no such tile\n" + run.toUtf8())) << report.toStdString();
    EXPECT_TRUE(report.endsWith(" | INFO | [Rack]::Open 14 tiles\n")) << report.toStdString();
}

TEST(CrashReports, KeepTheLastLinesOnly) {
    const QTemporaryDir folder;
    for (int i = 0; i < 9; ++i) {
        QFile old(folder.filePath(QString("crash-2020010%1.txt").arg(i)));
        ASSERT_TRUE(old.open(QFile::WriteOnly));
    }
    CrashFiles files(folder.path());
    for (int i = 0; i < 10'000; ++i)
        files.LeaveBreadcrumb("line " + QString::number(i));
    files.LogException(std::make_exception_ptr(std::runtime_error("x")));
    const QByteArray report = LastReport(folder);
    EXPECT_TRUE(report.endsWith("\nline 9998\nline 9999\n"));
    EXPECT_FALSE(report.contains("line 1\n"));
    EXPECT_LT(report.size(), 50'000);
    EXPECT_EQ(Reports(folder).size(), 5);
}

TEST(CrashReports, AreWrittenByADyingProcess) {
    for (const Crash& crash : {Crash{"=== SEGV\n", SIGSEGV, [] { raise(SIGSEGV); }},
                               {"=== ABRT\n", SIGABRT, [] { raise(SIGABRT); }},
                               {"=== SEGV\n", SIGSEGV, [] { WithoutEnd(0); }}}) {
        const QTemporaryDir folder;
        const pid_t child = fork();
        if (child == 0) {
            for (const int each : {SIGSEGV, SIGABRT})
                std::signal(each, SIG_DFL); // the sanitizer has its own
            const stack_t none{.ss_sp = nullptr, .ss_flags = SS_DISABLE, .ss_size = 0};
            sigaltstack(&none, nullptr); // likewise
            CrashFiles files(folder.path());
            files.CatchSignals();
            files.LeaveBreadcrumb("the last line");
            crash.happen();
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_EQ(WTERMSIG(status), crash.signal) << "it dies all the same";
        const QByteArray report = LastReport(folder);
        EXPECT_TRUE(report.startsWith(crash.report)) << report.toStdString();
        EXPECT_TRUE(report.endsWith("the last line\n"));
    }
}
