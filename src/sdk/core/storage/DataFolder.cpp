#include "sdk/core/storage/DataFolder.h"

#include <QStandardPaths>

QString DataFolder() {
    const QString chosen = qEnvironmentVariable("OKEY_DATA");
    return chosen.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) : chosen;
}
