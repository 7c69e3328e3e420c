#include "game/foundation/preferences/Prefs.h"

#include "game/foundation/Logger.h"
#include "game/foundation/preferences/PlayerDataFormat.h"
#include "sdk/core/storage/AtomicFile.h"

#include <QDir>

Prefs::Prefs(const QString& folder) : _path(folder.isEmpty() ? "" : QDir(folder).filePath("playerData.dot")) {
    if (_path.isEmpty())
        return;
    ReadNewest(
        _path, [this](const QByteArray& content) { _values = PlayerDataFormat::Read(content); },
        [](const std::exception& error) { Logger::Error(QString("[BinaryPrefs]:: ") + error.what()); });
    for (const QString& key : GetAllKeys()) {
        if (_values.at(key).index() != 0)
            continue;
        Logger::Warn("data.Value is NULL for key:" + key);
        _values.erase(key);
    }
}

QStringList Prefs::GetAllKeys() const {
    QStringList keys;
    for (const auto& [key, value] : _values)
        keys += key;
    return keys;
}

bool Prefs::Save() {
    if (_path.isEmpty())
        return true;
    Logger::Info("[Prefs]::Save");
    if (WriteKeepingPrevious(_path, PlayerDataFormat::Write(_values)))
        return true;
    Logger::Error("[BinaryPrefs]::Save: the file could not be written");
    return false;
}
