#include "sdk/core/storage/AtomicFile.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <cstdio>

#include <fcntl.h>
#include <unistd.h>

bool WriteFileAtomically(const QString& path, const QByteArray& content) {
    const QString folder = QFileInfo(path).absolutePath();
    QFile file(path + ".part"); // QSaveFile would rename before the content is on the disk
    bool isWritten = QDir().mkpath(folder)
                     && file.open(QFile::WriteOnly | QFile::Truncate, QFile::ReadOwner | QFile::WriteOwner)
                     && file.write(content) == content.size() && file.flush() && fsync(file.handle()) == 0;
    file.close();
    isWritten =
        isWritten
        && std::rename(QFile::encodeName(file.fileName()).constData(), QFile::encodeName(path).constData()) == 0;
    if (isWritten)
        SyncFolder(folder);
    else
        file.remove(); // a full disk needs the room
    return isWritten;
}

void SyncFolder(const QString& folder) {
    const int descriptor = open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return;
    fsync(descriptor);
    close(descriptor);
}
