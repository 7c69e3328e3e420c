#include "sdk/core/storage/Preferences.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"
#include "sdk/core/storage/AtomicFile.h"
#include "sdk/core/util/Preconditions.h"

#include <QFile>
#include <QFileInfo>

Preferences::Preferences(const QString& path) : _path(path) {
    QFile file(path);
    if (path.isEmpty() || !file.exists())
        return;
    const JsonValue stored = file.open(QFile::ReadOnly) ? Json::Deserialize(file.readAll()) : JsonValue();
    if (const auto* values = stored.As<JsonObject>()) {
        _values = *values;
        file.setPermissions(QFile::ReadOwner | QFile::WriteOwner); // it may be older than this rule
        return;
    }
    Log<Preferences>::Error(
        "The stored values could not be read and begin anew; the old file is kept as {0}.unreadable",
        QFileInfo(path).fileName());
    file.close();
    QFile::remove(path + ".unreadable");
    QFile::rename(path, path + ".unreadable");
}

void Preferences::Set(const QString& key, const JsonValue& value) {
    if (!Preconditions::NotNullOrEmpty(key))
        return;
    _values[key] = value;
    _isChanged = true;
}

void Preferences::DeleteKey(const QString& key) {
    _values.Remove(key);
    _isChanged = true;
}

void Preferences::DeleteAll() {
    _values = {};
    _isChanged = true;
}

bool Preferences::Save() {
    if (!_path.isEmpty() && !WriteFileAtomically(_path, Json::Serialize(_values))) {
        Log<Preferences>::Error("The values could not be stored");
        return false;
    }
    _isChanged = false;
    return true;
}
