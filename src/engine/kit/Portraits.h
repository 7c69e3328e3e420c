#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Single.h"

#include <QObject>
#include <QtQmlIntegration>

class FramesManager;
class UserProfilePreferencesManager;

// Under which names and pictures this window shows other players. In a test without it they are shown as they are.
class Faces : public Single<Faces> {
public:
    Faces(UserProfilePreferencesManager& profiles, const FramesManager& frames);

    static QString NameOf(const QString& userId, const QString& name, int mostLetters = -1);
    static QString PhotoOf(const QString& userId); // its address in the web, or nothing

    // The player has given somebody another name or picture: whoever has put names into rows does it again.
    Event<> changed;

private:
    friend class Portraits;

    UserProfilePreferencesManager& _profiles;
    const FramesManager& _frames;

public:
    Lifetime lifetime;
};

// What players look like. For QML: `PlayerPortrait { userId: … }` asks here by itself.
class Portraits : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // Names and pictures come from the player, who may change them at any time: `Portraits.faces.photoOf(userId)`.
    Q_PROPERTY(Portraits* faces READ Self NOTIFY facesChanged)

public:
    Portraits();

    // For who has no picture of his own: the same player always has the same.
    Q_INVOKABLE QString nameOf(const QString& userId) const;
    Q_INVOKABLE QString photoOf(const QString& userId) const { return Faces::PhotoOf(userId); }

    static QString FrameOf(int frameId); // as the catalogue of frames has it

    // A picture that a list of the server names: from the package, or else from what was downloaded. Empty if it is
    // in neither.
    Q_INVOKABLE static QString artOf(const QString& folder, const QString& downloaded, const QString& name);

Q_SIGNALS:
    void facesChanged();

private:
    Portraits* Self() { return this; }

    Lifetime _lifetime;
};
