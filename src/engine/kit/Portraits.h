#pragma once

#include <QObject>
#include <qqml.h>

// What players look like. For QML: `PlayerPortrait { userId: … }` asks here by itself.
class Portraits : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    // For who has no picture of his own: the same player always has the same.
    Q_INVOKABLE QString nameOf(const QString& userId) const;
    Q_INVOKABLE QString photoOf(const QString& userId) const; // its address in the web, or nothing

    static QString FrameOf(int frameId);
};
