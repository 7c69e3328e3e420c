#pragma once

#include <QByteArray>
#include <QString>

// Replaces a whole file so that a kill or a full disk at any moment leaves either the old or the new content, never a
// part of it. Only the player can read it. The folder is made if it is missing. False if it could not be written; the
// old content is then still there.
bool WriteFileAtomically(const QString& path, const QByteArray& content);

// Puts on the disk which files a folder has. Until then a power cut may bring back a name that was changed.
void SyncFolder(const QString& folder);
