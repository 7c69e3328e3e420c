#include "sdk/core/storage/FileSystem.h"

#include "sdk/core/storage/FileSystemInMemory.h"
#include "sdk/core/storage/StorageProfiler.h"
#include "support/Frames.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

// What both file systems do alike, told as one text.
QString Use(IFileSystem& files, const QString& root) {
    QString story;
    const auto tell = [&](bool isFine) { story += isFine ? '+' : '-'; };
    tell(files.CreateDirectory(root + "/a/b").IsSuccessful());
    tell(files.WriteAllText(root + "/a/f", "one\r\n\ntwo\n").IsSuccessful());
    tell(files.WriteAllBytes(root + "/a/b", "x").IsSuccessful());
    tell(files.Move(root + "/a/f", root + "/a/b").IsSuccessful());
    tell(files.DeleteDirectory(root + "/a").IsSuccessful());
    tell(files.Move(root + "/a", root + "/moved").IsSuccessful());
    {
        const auto stream = files.Create(root + "/moved/b/stream");
        tell(stream->Write("12").IsSuccessful());
        tell(stream->Write("345").IsSuccessful() && stream->FlushToDisk().IsSuccessful());
    }
    tell(files.Exists(root + "/moved/b") || files.Exists(root + "/a/f") || files.Create(root + "/no/file"));
    tell(files.ReadAllText(root + "/moved/b").IsSuccessful());
    story += files.ReadAllLines(root + "/moved/f").Value().join('|');
    story += QString::number(files.Size(root + "/moved/b/stream") + files.Size(root + "/none"));
    const auto visit = [&](const QString& path) { story += path.mid(root.size()); };
    tell(RecurseFiles(files, root, QRegularExpression("[fs]"), visit).IsSuccessful());
    tell(RecurseFiles(files, root + "/none", QRegularExpression(), visit).IsSuccessful());
    tell(files.Delete(root + "/moved/f").IsSuccessful() && files.Delete(root + "/moved/f").IsSuccessful());
    tell(files.DeleteDirectory(root + "/moved", true).IsSuccessful() && !files.DirectoryExists(root + "/moved"));
    tell(files.DeleteDirectory(root + "/moved", true).IsSuccessful());
    return story;
}

} // namespace

TEST(FileSystem, OnTheDeviceAndInMemoryIsTheSame) {
    const QTemporaryDir folder;
    FileSystem device;
    FileSystemInMemory memory;
    const QString story = "++---+++--one||two5/moved/f/moved/b/stream+-++-";
    EXPECT_EQ(Use(device, folder.path()), story);
    EXPECT_EQ(Use(memory, ""), story);
    EXPECT_TRUE(memory.CreateDirectory("/home/okey").IsSuccessful());
    EXPECT_EQ(Use(memory, "/home/okey"), story);
}

TEST(FileSystemInMemory, CanBeFull) {
    FileSystemInMemory files;
    const auto stream = files.Create("/log");
    files.StorageIsFull = true;
    EXPECT_EQ(stream->Write("line").Error(), "Disk Full");
    EXPECT_EQ(files.WriteAllBytes("/log", "abc").Error(), "Disk Full");
    EXPECT_TRUE(files.WriteAllBytes("/log", "").IsSuccessful());
}

TEST(StorageProfiler, CountsForEachFileAndPlace) {
    const QTemporaryDir folder;
    StorageProfiler profiler;
    FileSystem files(&profiler);
    {
        const Undo place = profiler.BeginScope("Start-up");
        EXPECT_TRUE(files.WriteAllBytes(folder.filePath("a"), QByteArray(100, 'x')).IsSuccessful());
        EXPECT_TRUE(files.ReadAllBytes(folder.filePath("a")).IsSuccessful());
    }
    EXPECT_TRUE(files.WriteAllBytes(folder.filePath("a"), QByteArray(300, 'x')).IsSuccessful());
    EXPECT_TRUE(files.ReadAllBytes(folder.filePath("a")).IsSuccessful());

    const StorageProfilingResult result = profiler.GetStorageProfilingResult();
    const JsonObject file = *result.GetSummary("7").front().As<JsonObject>();
    EXPECT_EQ(file.GetInt("inputBytesMin"), 100);
    EXPECT_EQ(file.GetInt("inputBytesMax"), 300);
    EXPECT_EQ(file.GetDouble("inputBytesMedian"), 200);
    EXPECT_EQ(file.GetListOf<QString>("fileCallers"), std::vector<QString>{"Start-up"});
    EXPECT_TRUE(result.ToString().contains("Place: \"Start-up\" output=100 bytes (1 transfers), input=100 bytes (1 "
                                           "transfers), output_average=100 bytes, input_average=100 bytes, calls=1\n"));
    profiler.Reset();
    EXPECT_TRUE(profiler.GetStorageProfilingResult().FileTransferInfos.empty());
}
