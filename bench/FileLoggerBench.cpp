#include "game/foundation/logging/FileLogger.h"

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

namespace {

void WriteLines(benchmark::State& state, bool waitsForDisk) {
    const QTemporaryDir folder;
    FileLogger logger({.Path = folder.path(),
                       .RotationThreshold = 7,
                       .EncryptionPassword = QByteArray(32, 'k'),
                       .InitializationVector = QByteArray(16, 'v')});
    for (auto _ : state) {
        logger.Write("20261222 21:00:00.000 | INFO | [PlayerRack]::Discard the tile is not in the hand");
        if (waitsForDisk)
            logger.Flush();
    }
}

} // namespace

// Promised: a line in the log does not make the frame wait for the disk, so it costs a small part of one that does.
BENCHMARK_CAPTURE(WriteLines, LeftToTheWriter, false);
BENCHMARK_CAPTURE(WriteLines, WaitingForTheDisk, true);
