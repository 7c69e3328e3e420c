#include "sdk/core/storage/AtomicFile.h"

#include <QDir>
#include <QFileInfo>
#include <QSaveFile>

#include <fcntl.h>
#include <unistd.h>

bool WriteFileAtomically(const QString& path, const QByteArray& content) {
    const QString folder = QFileInfo(path).absolutePath();
    QSaveFile file(path); // writes beside it, syncs and renames
    if (!QDir().mkpath(folder) || !file.open(QFile::WriteOnly) || file.write(content) != content.size()
        || !file.commit())
        return false;
    SyncFolder(folder);
    return true;
}

void SyncFolder(const QString& folder) {
    const int descriptor = open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return;
    fsync(descriptor);
    close(descriptor);
}
