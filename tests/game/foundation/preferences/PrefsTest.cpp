#include "game/foundation/preferences/NativePrefs.h"
#include "game/foundation/preferences/PlayerDataFormat.h"
#include "game/foundation/web/CatalogueRecords.h"
#include "game/table/TilePositionRecorder.h"
#include "support/Frames.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <random>

#include <sys/wait.h>
#include <unistd.h>

namespace {

void Write(const QString& path, const QByteArray& content) {
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(content);
}

} // namespace

TEST(Prefs, KeepEveryKindOverARestart) {
    const QTemporaryDir folder;
    const QDateTime date = QDateTime::fromString("2026-12-22T21:00:00.123Z", Qt::ISODateWithMs);
    const std::vector<Gift> gifts{{1, "Gül", QString(300, 'x'), 500, 3}, {2}};
    const TilePositions tiles{{{3, 1, 2}, {4, 0, 7}}};
    {
        Prefs prefs(folder.path());
        prefs.SetBool("bool", true);
        prefs.SetInt("int", -5);
        prefs.SetLong("long", 5'000'000'000);
        prefs.SetFloat("float", 0.5F);
        prefs.SetString("text", "ığüşöç");
        prefs.SetData("date", date);
        prefs.SetData("texts", std::vector<QString>{"one", ""});
        prefs.SetData("gifts", gifts);
        prefs.SetData("none", std::vector<Gift>());
        prefs.SetData("tiles", tiles);
        ASSERT_TRUE(prefs.Save());
        prefs.SetInt("lost", 1);
    }
    const Prefs prefs(folder.path());
    EXPECT_TRUE(prefs.GetBool("bool"));
    EXPECT_EQ(prefs.GetInt("int"), -5);
    EXPECT_EQ(prefs.GetLong("long"), 5'000'000'000);
    EXPECT_EQ(prefs.GetFloat("float"), 0.5F);
    EXPECT_EQ(prefs.GetString("text"), "ığüşöç");
    EXPECT_EQ(prefs.GetData<QDateTime>("date"), date);
    EXPECT_EQ(prefs.GetData<std::vector<QString>>("texts"), (std::vector<QString>{"one", ""}));
    const auto kept = prefs.GetData<std::vector<Gift>>("gifts");
    ASSERT_EQ(kept.size(), 2);
    EXPECT_EQ(std::tie(kept[0].title, kept[0].image, kept[0].category),
              std::tie(gifts[0].title, gifts[0].image, gifts[0].category));
    EXPECT_EQ(kept[1].id, 2);
    EXPECT_TRUE(prefs.GetData<std::vector<Gift>>("none", gifts).empty());
    EXPECT_EQ(prefs.GetData<TilePositions>("tiles").Positions.size(), 2);
    EXPECT_EQ(prefs.GetInt("lost", 7), 7);
    EXPECT_THROW(prefs.GetLong("int"), std::bad_variant_access);
}

TEST(Prefs, SetAnUnreadableFileAsideAndReadTheOneBefore) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("playerData.dot");
    Prefs prefs(folder.path());
    for (const int version : {1, 2}) {
        prefs.SetInt("version", version);
        prefs.Save();
    }
    Write(path, "no preferences");
    EXPECT_EQ(Prefs(folder.path()).GetInt("version"), 1);
    EXPECT_EQ(TakeLog().filter("[BinaryPrefs]:: ").size(), 1);
    EXPECT_TRUE(QFile::exists(path + ".unreadable"));

    EXPECT_TRUE(Prefs(folder.path()).Save());
    StoredValues foreign{{"key", StoredRecord{"Game.Evil", {}}}};
    Write(path, PlayerDataFormat::Write(foreign));
    EXPECT_EQ(Prefs(folder.path()).GetInt("version"), 1);
    EXPECT_EQ(TakeLog().filter("Type Game.Evil could not be bound.").size(), 1);
}

TEST(Prefs, AFailedSaveIsToldAndHarmsNothing) {
    const QTemporaryDir folder;
    Write(folder.filePath("file"), {});
    Prefs prefs(folder.filePath("file")); // no folder can be made there
    EXPECT_FALSE(prefs.Save());
    EXPECT_EQ(TakeLog().size(), 1);
}

// OKEY_KILLS=10000 for the long run.
TEST(Prefs, SurviveBeingKilledWhileTheySave) {
    const int kills = std::max(qEnvironmentVariableIntValue("OKEY_KILLS"), 50);
    const QTemporaryDir folder;
    std::mt19937 random(1);
    int64_t saved = 0;
    for (int i = 0; i < kills; ++i) {
        std::array<int, 2> pipe{};
        ASSERT_EQ(::pipe(pipe.data()), 0);
        const pid_t child = fork();
        if (child == 0) {
            Prefs prefs(folder.path());
            for (int64_t number = prefs.GetLong("number") + 1;; ++number) {
                prefs.SetLong("number", number);
                prefs.SetString("ballast", QString(20'000, 'x'));
                if (!prefs.Save() || write(pipe[1], &number, sizeof(number)) != sizeof(number))
                    _exit(1);
            }
        }
        close(pipe[1]);
        ASSERT_EQ(read(pipe[0], &saved, sizeof(saved)), sizeof(saved)) << "the child could not save";
        usleep(random() % 3'000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(pipe[0], &saved, sizeof(saved)) == sizeof(saved)) {
        }
        close(pipe[0]);
        const int64_t found = Prefs(folder.path()).GetLong("number");
        ASSERT_TRUE(found == saved || found == saved + 1) << found << " instead of " << saved;
    }
    EXPECT_TRUE(TakeLog().isEmpty());
}

TEST(NativePrefs, TakeOverWhatIsMissingOncePerBuild) {
    const QTemporaryDir folder;
    Prefs prefs(folder.path());
    prefs.SetBool("TournamentTutorialShown", true);
    int reads = 0;
    const NativePrefs native{[&](const QString& key) { return ++reads, key == "acceptedCorvane"; },
                             [](const QString&) { return QString("old device"); }};
    native.MapTo(prefs, 120);
    native.MapTo(prefs, 120);
    EXPECT_EQ(reads, 3);
    EXPECT_TRUE(prefs.GetBool("basicTutorialShown"));
    EXPECT_FALSE(prefs.HasKey("RiskyTutorialShown"));
    EXPECT_EQ(prefs.GetString("GuestLoginDeviceId"), "old device");
    prefs.SetString("GuestLoginDeviceId", "new device");
    native.MapTo(prefs, 121);
    EXPECT_EQ(prefs.GetString("GuestLoginDeviceId"), "new device");
    EXPECT_EQ(Prefs(folder.path()).GetString("LastNativePrefsMapped"), "121");
}
