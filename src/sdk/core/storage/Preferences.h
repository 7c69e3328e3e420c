#pragma once

#include "sdk/core/json/JsonValue.h"
#include "sdk/core/threading/SingleThreadDispatcher.h"

#include <memory>

// The small persistent values of the SDK's services, in one file of their own. Each kind of number converts into the
// others where it fits. A damaged file is replaced by the one before. Without a path nothing is stored.
class Preferences {
public:
    explicit Preferences(const QString& path = {});

    int32_t GetInt(const QString& key, int32_t otherwise = 0) const { return _values.GetInt(key, otherwise); }
    int64_t GetLong(const QString& key, int64_t otherwise = 0) const { return _values.GetLong(key, otherwise); }
    double GetDouble(const QString& key, double otherwise = 0) const { return _values.GetDouble(key, otherwise); }
    bool GetBool(const QString& key, bool otherwise = false) const { return _values.GetBool(key, otherwise); }
    QString GetString(const QString& key, const QString& otherwise = {}) const {
        return _values.GetString(key, otherwise);
    }

    void Set(const QString& key, const JsonValue& value);
    bool HasKey(const QString& key) const { return _values.Contains(key); }
    QStringList Keys() const;
    void DeleteKey(const QString& key);
    void DeleteAll();

    bool IsChanged() const { return _isChanged; } // since the last save
    bool Save();                                  // waits for the disk, which may take a second
    void SaveSoon();                              // beside the game, for what a kill in the next moment may take away

private:
    QString _path;
    JsonObject _values;
    bool _isChanged = false;
    std::shared_ptr<SingleThreadDispatcher> _writer; // with a path
};
