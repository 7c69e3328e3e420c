#pragma once

#include <QBuffer>
#include <QQuickWindow>

// What the player sees, small enough to be sent with a complaint.
inline QByteArray TakeScreenshot(QQuickWindow& window) {
    constexpr int quality = 10;
    QByteArray bytes;
    QBuffer buffer(&bytes);
    window.grabWindow().save(&buffer, "JPEG", quality);
    return bytes;
}
