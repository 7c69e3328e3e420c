#pragma once

#include "game/messages/TableRecords.h"

#include <QObject>
#include <QtQmlIntegration>

// For QML: the pictures of a table, dressed for the season.
class TableArt : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    enum Mode {
        Classic = static_cast<int>(GameType::Basic),
        Tournament = static_cast<int>(GameType::Tournament),
        Risky = static_cast<int>(GameType::Risky),
        Vorid51 = static_cast<int>(GameType::Vorid51),
    };
    Q_ENUM(Mode)

    Q_INVOKABLE static QString felt(int mode);
    Q_INVOKABLE static QString rack(int mode);
};
