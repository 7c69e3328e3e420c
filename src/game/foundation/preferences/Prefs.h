#pragma once

#include "game/foundation/preferences/StoredValue.h"

#include <QStringList>

// The game's small persistent state: settings, flags, cached catalogues, identifiers. All of it lives in memory and is
// written as a whole by `Save`: when the game goes to the background, and where something must not be lost. A kill at
// any moment leaves the last completed save. Keys and values never reach the log.
//
// Pitfall: a value is read in the kind in which it was written; another kind throws std::bad_variant_access.
class Prefs {
public:
    explicit Prefs(const QString& folder); // without a folder nothing is stored

    bool GetBool(const QString& key, bool otherwise = false) const { return GetData(key, otherwise); }
    int32_t GetInt(const QString& key, int32_t otherwise = 0) const { return GetData(key, otherwise); }
    int64_t GetLong(const QString& key, int64_t otherwise = 0) const { return GetData(key, otherwise); }
    float GetFloat(const QString& key, float otherwise = 0) const { return GetData(key, otherwise); }
    QString GetString(const QString& key, const QString& otherwise = {}) const { return GetData(key, otherwise); }

    void SetBool(const QString& key, bool value) { SetData(key, value); }
    void SetInt(const QString& key, int32_t value) { SetData(key, value); }
    void SetLong(const QString& key, int64_t value) { SetData(key, value); }
    void SetFloat(const QString& key, float value) { SetData(key, value); }
    void SetString(const QString& key, const QString& value) { SetData(key, value); }

    // Also dates, records, and lists of texts and records.
    template <class T> T GetData(const QString& key, const T& otherwise = {}) const {
        const auto found = _values.find(key);
        return found == _values.end() ? otherwise : StoredForm::As<T>(found->second);
    }
    template <class T> void SetData(const QString& key, const T& value) { _values[key] = StoredForm::Of(value); }

    bool HasKey(const QString& key) const { return _values.contains(key); }
    QStringList GetAllKeys() const;
    void DeleteKey(const QString& key) { _values.erase(key); }
    void DeleteAll() { _values.clear(); }

    bool Save(); // false if it could not be written: the log says why, and the file before it is still there

private:
    QString _path;
    StoredValues _values;
};
