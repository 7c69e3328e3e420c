#pragma once

#include "sdk/core/Event.h"

#include <QFile>
#include <QLocalServer>

// The folder is one game's as long as this lives. The system gives it back however the game ends, and unlike a
// `QLockFile` it does not go along when the folder is copied.
class FolderLock {
public:
    explicit FolderLock(const QString& folder) : _file(folder + "/running") {}

    bool TryLock();
    QString Holder(); // its process and computer

private:
    QFile _file;
};

enum class RunningGame { None, Answers, Hangs };

// In each folder one game runs: two would write over each other's files. A second start brings the running game to the
// front, where it follows the link if there is one. A game that keeps nothing runs beside it.
class LinkHandover {
public:
    explicit LinkHandover(const QString& folder); // hears of later starts

    // Tells the game that runs already of this start. If there is none, the folder is this one's, as long as `place`
    // lives.
    static RunningGame Give(const QString& folder, const QString& link, FolderLock& place);

    Event<QString> received; // the link, or nothing

private:
    void Read();

    QLocalServer _server;
};
