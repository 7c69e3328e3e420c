#pragma once

#include "sdk/core/Single.h"

#include <QObject>
#include <QtQmlIntegration>

class UserProfilePreferencesManager;

// Under which names and pictures this window shows other players. In a test without it they are shown as they are.
class Faces : public Single<Faces> {
public:
    explicit Faces(const UserProfilePreferencesManager& profiles) : _profiles(profiles) {}

    static QString NameOf(const QString& userId, const QString& name, int mostLetters = -1);
    static QString PhotoOf(const QString& userId); // its address in the web, or nothing

private:
    const UserProfilePreferencesManager& _profiles;
};

// What players look like. For QML: `PlayerPortrait { userId: … }` asks here by itself.
class Portraits : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    // For who has no picture of his own: the same player always has the same.
    Q_INVOKABLE QString nameOf(const QString& userId) const;
    Q_INVOKABLE QString photoOf(const QString& userId) const { return Faces::PhotoOf(userId); }

    static QString FrameOf(int frameId);
};
