#pragma once

#include <QQuickImageProvider>

// Each face of a tile as one picture, in the rack with its shadow, so that a hundred tiles cost no more than a hundred
// pictures. See TileFace.qml.
class TilePictures : public QQuickImageProvider {
public:
    TilePictures() : QQuickImageProvider(Image) {}

    QImage requestImage(const QString& id, QSize* size, const QSize& requestedSize) override;
};
