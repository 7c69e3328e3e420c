#pragma once

#include <QQuickWindow>

// Draws at once what a test asks for.
struct PictureRequest : QEvent {
    PictureRequest() : QEvent(UpdateRequest) {}
};

// A third of the canvas, because drawing takes half of a journey's time. With OKEY_PICTURES in the environment the
// window is large, and what `TakePicture` sees lies in build/check/tests/journey.
QQuickWindow& Small(QQuickWindow& window);
void TakePicture(QQuickWindow& window, const QString& name);
