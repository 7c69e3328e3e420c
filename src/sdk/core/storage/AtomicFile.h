#pragma once

#include <QByteArray>
#include <QString>

#include <functional>

// Replaces a whole file so that a kill or a full disk at any moment leaves either the old or the new content, never a
// part of it. Only the player can read it. The folder is made if it is missing. False if it could not be written; the
// old content is then still there.
bool WriteFileAtomically(const QString& path, const QByteArray& content);

// For content that can be had again: it waits for no disk, which on a slow one takes longer than to fetch the content.
// Only a power cut within the next minute may leave a shorter file.
bool WriteReplaceable(const QString& path, const QByteArray& content);

// For content that must survive a damaged file: the file before stays beside the new one.
bool WriteKeepingPrevious(const QString& path, const QByteArray& content);

// Reads the newer of these two files that makes sense; false if there is none. `read` throws if the content makes none:
// the file is then reported and kept as ".unreadable", because somebody may still save what is in it.
bool ReadNewest(const QString& path, const std::function<void(const QByteArray& content)>& read,
                const std::function<void(const std::exception& error)>& onUnreadable);

// Puts on the disk which files a folder has. Until then a power cut may bring back a name that was changed.
void SyncFolder(const QString& folder);
