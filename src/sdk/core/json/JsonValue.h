#pragma once

#include <QHashFunctions>
#include <QString>

#include <cstdint>
#include <unordered_map>
#include <variant>
#include <vector>

struct JsonMember;
struct JsonValue;

using JsonList = std::vector<JsonValue>;

// The members of an object in the order in which they were written.
class JsonObject {
public:
    JsonObject();
    JsonObject(const JsonObject&);
    JsonObject(JsonObject&&) noexcept;
    JsonObject& operator=(const JsonObject&);
    JsonObject& operator=(JsonObject&&) noexcept;
    ~JsonObject();
    JsonObject(std::initializer_list<JsonMember> members);

    JsonValue& operator[](const QString& key); // a repeated key keeps its first place
    const JsonValue* Find(const QString& key) const;
    void Remove(const QString& key);
    bool Contains(const QString& key) const { return Find(key) != nullptr; }

    const std::vector<JsonMember>& Members() const { return _members; }
    bool IsEmpty() const;

    bool operator==(const JsonObject& other) const;

    // What peers send is read with good will: "7" and 7.0 are the number 7, and what cannot be converted is the
    // default.
    int32_t GetInt(const QString& key, int32_t otherwise = 0) const;
    int64_t GetLong(const QString& key, int64_t otherwise = 0) const;
    double GetDouble(const QString& key, double otherwise = 0) const;
    bool GetBool(const QString& key, bool otherwise = false) const;
    QString GetString(const QString& key, const QString& otherwise = {}) const;
    const JsonObject& GetObject(const QString& key) const; // an empty one if there is none
    const JsonList& GetList(const QString& key) const;     // an empty one if there is none

private:
    std::vector<JsonMember> _members;
    std::unordered_map<QString, size_t> _places; // once there are many
};

// Any JSON value as a tree. Numbers without a point or exponent are whole.
struct JsonValue : std::variant<std::nullptr_t, bool, int64_t, double, QString, JsonList, JsonObject> {
    using variant::variant;
    JsonValue(int number) : variant(static_cast<int64_t>(number)) {}
    JsonValue(const char* text) : variant(QString::fromUtf8(text)) {}

    template <class T> const T* As() const { return std::get_if<T>(this); }
    bool IsNull() const { return index() == 0; }
};

struct JsonMember {
    QString Name;
    JsonValue Value;

    bool operator==(const JsonMember&) const = default;
};
