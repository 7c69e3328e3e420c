#include "sdk/platform/jobs/FileJobStorage.h"
#include "sdk/platform/jobs/PreferencesJobStorage.h"
#include "support/Frames.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Disk {
    FrameClock clock;
    QTemporaryDir root;
    QString folder = root.filePath("trackCalls");
    BatcherSettings settings{.MaxQueuedJobs = 10, .MaxConcurrentBatches = 3};
    QStringList loaded;
    int warnings = 0;
    Lifetime lifetime;

    // With an owner that stores again what it is given.
    std::unique_ptr<FileJobStorage> Start() {
        auto storage = std::make_unique<FileJobStorage>(folder, "TrackCalls", settings);
        storage->OnJobLoaded.Subscribe(lifetime, [this, &storage = *storage](const QString& job) {
            loaded += job;
            storage.Store(job);
        });
        storage->OnInsufficientJobStorage.Subscribe(lifetime, [this] { ++warnings; });
        storage->Init();
        return storage;
    }
    QStringList Names() const { return QDir(folder).entryList(QDir::Files, QDir::Name); }
    void Put(const QString& name, const QByteArray& content) const {
        QDir().mkpath(folder);
        QFile file(folder + '/' + name);
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(content);
    }
    QByteArray Content(const QString& name) const {
        QFile file(folder + '/' + name);
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }
};

} // namespace

TEST(FileJobStorage, KeepsAFileForEachBatchUntilItEnds) {
    Disk disk;
    auto storage = disk.Start();
    storage->Store("a,1");
    EXPECT_EQ(storage->BeginBatch(), 0);
    storage->Store("b,1");
    Frame();
    EXPECT_EQ(disk.Content("TrackCalls0.txt"), "a,1\n");
    EXPECT_EQ(disk.Content("TrackCalls1.txt"), "b,1\n");
    storage->EndBatch(0);
    for (const int32_t batch : {1, 2, 3, 0})
        EXPECT_EQ(storage->BeginBatch(), batch);
    Frame();
    EXPECT_EQ(disk.Names(), QStringList({"TrackCalls0.txt", "TrackCalls1.txt", "TrackCalls2.txt", "TrackCalls3.txt"}));
    EXPECT_TRUE(disk.Content("TrackCalls1.txt").isEmpty()) << "used again";
    for (const int32_t batch : {0, 1, 2, 3})
        storage->EndBatch(batch);
    storage.reset();
    EXPECT_FALSE(QDir(disk.folder).exists());
}

TEST(FileJobStorage, BringsBackWhatTheLastRunLeft) {
    Disk disk;
    QByteArray many;
    for (int i = 0; i < 12; ++i)
        many += "job," + QByteArray::number(i) + '\n';
    disk.Put("TrackCalls2.txt", many);
    disk.Put("other.txt", "x");
    auto storage = disk.Start();
    Frame();
    Frame();
    EXPECT_EQ(disk.loaded.size(), 10);
    EXPECT_EQ(disk.loaded.front(), "job,2");
    EXPECT_EQ(disk.Names(), QStringList({"TrackCalls0.txt", "other.txt"}));
    storage->Store("last,1");
    storage.reset(); // writes what waits

    disk.loaded.clear();
    disk.Put("TrackCalls1.txt", "good,1\nbad\1,2\nbehind,3\n");
    storage = disk.Start();
    Frame();
    EXPECT_EQ(disk.loaded.size(), 10) << "with the newest ones of a file that is too long, and the good ones";
    EXPECT_TRUE(disk.loaded.contains("last,1") && disk.loaded.contains("good,1"));
    EXPECT_FALSE(disk.loaded.contains("behind,3"));
}

// At every moment of the start each job stands in some file that the next start reads.
TEST(FileJobStorage, LosesNothingWhenItIsKilledAtItsStart) {
    Disk disk;
    disk.Put("TrackCalls0.txt", "a,1\nb,2\n");
    for (int i = 0; i < 20; ++i) {
        const pid_t child = fork();
        if (child == 0) {
            const auto storage = disk.Start();
            for (int frame = 0; frame < i % 4; ++frame)
                disk.clock.Advance(16ms);
            usleep(static_cast<useconds_t>(i) * 100);
            kill(getpid(), SIGKILL);
        }
        waitpid(child, nullptr, 0);
    }
    const auto storage = disk.Start();
    Frame();
    EXPECT_TRUE(disk.loaded.contains("a,1") && disk.loaded.contains("b,2"));
}

TEST(FileJobStorage, KnowsItsLimitsAndAFullDisk) {
    Disk disk;
    disk.settings.MaxStorageUsage = 8;
    const auto storage = disk.Start();
    for (const char* job : {"abc,123", "x,1", "", "no comma", "two\nlines,1", "ends,"})
        storage->Store(job);
    Frame();
    EXPECT_EQ(disk.Content("TrackCalls0.txt"), "abc,123\n");
    EXPECT_EQ(TakeLog().size(), 5);

    QFile::link("/dev/full", disk.folder + "/TrackCalls1.txt");
    storage->EndBatch(storage->BeginBatch());
    storage->Store("x,1");
    storage->Store("x,2");
    Frame();
    Frame();
    EXPECT_EQ(disk.warnings, 1);
    EXPECT_EQ(TakeLog().size(), 1);
    storage->BeginBatch();
    storage->Store("x,3");
    Frame();
    EXPECT_EQ(disk.Content("TrackCalls2.txt"), "x,3\n") << "the next batch is kept again";
}

TEST(PreferencesJobStorage, LetsTheOldestGiveWay) {
    FrameClock clock;
    Preferences preferences;
    const auto batch = [&](int number) { return preferences.GetString("jobs-" + QString::number(number)); };
    PreferencesJobStorage few(preferences, "jobs-", {.MaxConcurrentBatches = 2});
    few.MaxCallsPerBatch = 3;
    for (const char* job : {"a,1", "b,1", "c,1", "d,1"})
        few.Store(job);
    EXPECT_EQ(batch(0), "b,1\nc,1\nd,1");
    EXPECT_EQ(few.BeginBatch(), 0);
    EXPECT_EQ(few.BeginBatch(), 1);
    few.Store("e,1");

    PreferencesJobStorage next(preferences, "jobs-", {.MaxConcurrentBatches = 2, .MaxStorageUsage = 20});
    QStringList loaded;
    const Lifetime lifetime;
    next.OnJobLoaded.Subscribe(lifetime, [&](const QString& job) { loaded += job; });
    next.Init();
    EXPECT_EQ(loaded, QStringList({"b,1", "c,1", "d,1", "e,1"}));
    EXPECT_TRUE(batch(0).isEmpty() && batch(2).isEmpty());
    for (const char* job : {"aa,1", "bb,1", "twelve chars", "more than twenty chars"})
        next.Store(job);
    EXPECT_EQ(batch(0), "bb,1\ntwelve chars");
    EXPECT_EQ(TakeLog().size(), 1);
    next.EndBatch(0);
    EXPECT_TRUE(batch(0).isEmpty());
}
