#include "window/Pictures.h"

#include <QCoreApplication>
#include <QDir>

#include <gtest/gtest.h>

namespace {

bool IsLookedAt() {
    static const bool isSet = qEnvironmentVariableIsSet("OKEY_PICTURES");
    return isSet;
}

} // namespace

QQuickWindow& Small(QQuickWindow& window) {
    if (!IsLookedAt())
        window.resize(640, 360);
    return window;
}

void TakePicture(QQuickWindow& window, const QString& name) {
    if (!IsLookedAt())
        return;
    const QDir folder(QCoreApplication::applicationDirPath() + "/journey");
    folder.mkpath(".");
    EXPECT_TRUE(window.grabWindow().save(folder.filePath(name + ".png")));
}
