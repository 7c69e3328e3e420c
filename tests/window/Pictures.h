#pragma once

#include <QQuickWindow>

// A third of the canvas, because drawing takes half of a journey's time. With OKEY_PICTURES in the environment the
// window is large, and what `TakePicture` sees lies in build/check/tests/journey.
QQuickWindow& Small(QQuickWindow& window);
void TakePicture(QQuickWindow& window, const QString& name);
