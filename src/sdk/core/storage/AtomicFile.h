#pragma once

#include <QByteArray>
#include <QString>

#include <functional>

// Replaces a whole file so that a kill or a full disk at any moment leaves either the old or the new content, never a
// part of it. Only the player can read it. The folder is made if it is missing. False if it could not be written; the
// old content is then still there.
bool WriteFileAtomically(const QString& path, const QByteArray& content);

// For what must not be lost if the file is damaged: the one before stays beside it.
bool WriteKeepingPrevious(const QString& path, const QByteArray& content);

// Reads the newest of these two that makes sense. `read` throws if its content does not; such a file is told, and kept
// as ".unreadable": somebody may still save what is in it. False if there is none.
bool ReadNewest(const QString& path, const std::function<void(const QByteArray& content)>& read,
                const std::function<void(const std::exception& error)>& onUnreadable);

// Puts on the disk which files a folder has. Until then a power cut may bring back a name that was changed.
void SyncFolder(const QString& folder);
