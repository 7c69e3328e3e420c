#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Single.h"

#include <QObject>
#include <QtQmlIntegration>

class FramesManager;
class UserProfilePreferencesManager;

// The names and pictures under which this player sees others. Tests may leave it out: then nobody has been renamed.
class Faces : public Single<Faces> {
public:
    Faces(UserProfilePreferencesManager& profiles, const FramesManager& frames);

    static QString NameOf(const QString& userId, const QString& name, int mostLetters = -1);
    static QString PhotoOf(const QString& userId); // the photo's address in the web, or nothing

    // The player has given somebody another name or picture: rows that contain names must be filled again.
    Event<> changed;

private:
    friend class Portraits;

    UserProfilePreferencesManager& _profiles;
    const FramesManager& _frames;

public:
    Lifetime lifetime;
};

// Pictures of players. For QML: `PlayerPortrait { userId: … }` asks here by itself.
class Portraits : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // A property, so that bindings notice when the player changes a name or picture: `Portraits.faces.photoOf(userId)`.
    Q_PROPERTY(Portraits* faces READ Self NOTIFY facesChanged)

public:
    Portraits();

    // The drawn portrait of a player without a photo: the same player always has the same.
    Q_INVOKABLE QString nameOf(const QString& userId) const;
    Q_INVOKABLE QString photoOf(const QString& userId) const { return Faces::PhotoOf(userId); }

    // The frame that a player has chosen from the catalogue, as far as its picture is known. Otherwise it is of the
    // metal of the player's cup, or the usual one.
    static QString FrameOf(int frameId, const QString& cup = "");

    // A picture that a list of the server names: from the package, or else from the downloaded content. Empty if it is
    // in neither.
    Q_INVOKABLE static QString artOf(const QString& folder, const QString& downloaded, const QString& name);

Q_SIGNALS:
    void facesChanged();

private:
    Portraits* Self() { return this; }

    Lifetime _lifetime;
};
