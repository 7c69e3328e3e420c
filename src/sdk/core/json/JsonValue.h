#pragma once

#include <QHashFunctions>
#include <QString>

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <unordered_map>
#include <utility>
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
    int32_t GetInt(const QString& key, int32_t otherwise = 0) const { return Get<int32_t>(key).value_or(otherwise); }
    int64_t GetLong(const QString& key, int64_t otherwise = 0) const { return Get<int64_t>(key).value_or(otherwise); }
    double GetDouble(const QString& key, double otherwise = 0) const { return Get<double>(key).value_or(otherwise); }
    bool GetBool(const QString& key, bool otherwise = false) const { return Get<bool>(key).value_or(otherwise); }
    QString GetString(const QString& key, const QString& otherwise = {}) const {
        return Get<QString>(key).value_or(otherwise);
    }
    const JsonObject& GetObject(const QString& key) const; // an empty one if there is none
    const JsonList& GetList(const QString& key) const;     // an empty one if there is none

    // Nothing for what is missing, null or cannot be converted.
    template <class T> std::optional<T> Get(const QString& key) const;
    // Without the items that cannot be converted.
    template <class T> std::vector<T> GetListOf(const QString& key) const;
    // For what must be there: std::runtime_error tells the key.
    template <class T> T GetOrThrow(const QString& key) const;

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

    // The value as a number, bool, QString, JsonObject, JsonList or a vector of these. Null is 0, false or empty.
    template <class T> std::optional<T> To() const {
        if constexpr (std::is_same_v<T, JsonObject> || std::is_same_v<T, JsonList>) {
            return As<T>() ? std::optional(*As<T>()) : std::nullopt;
        } else if constexpr (std::is_same_v<T, bool>) {
            return ToFlag();
        } else if constexpr (std::is_same_v<T, QString>) {
            return ToText();
        } else if constexpr (std::is_floating_point_v<T>) {
            const auto number = ToNumber();
            return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
        } else if constexpr (std::is_integral_v<T>) {
            const auto number = ToWhole();
            return number && std::in_range<T>(*number) ? std::optional(static_cast<T>(*number)) : std::nullopt;
        } else {
            const auto* list = As<JsonList>();
            T items;
            for (size_t i = 0; list && i < list->size(); ++i) {
                if (const auto item = (*list)[i].template To<typename T::value_type>())
                    items.push_back(*item);
            }
            return list && items.size() == list->size() ? std::optional(items) : std::nullopt;
        }
    }

    QString ToString() const; // laid out for people

private:
    std::optional<bool> ToFlag() const;
    std::optional<int64_t> ToWhole() const;
    std::optional<double> ToNumber() const;
    std::optional<QString> ToText() const;
};

struct JsonMember {
    QString Name;
    JsonValue Value;

    bool operator==(const JsonMember&) const = default;
};

template <class T> std::optional<T> JsonObject::Get(const QString& key) const {
    const JsonValue* value = Find(key);
    return value && !value->IsNull() ? value->To<T>() : std::nullopt;
}

template <class T> std::vector<T> JsonObject::GetListOf(const QString& key) const {
    std::vector<T> items;
    for (const JsonValue& value : GetList(key)) {
        if (const auto item = value.To<T>())
            items.push_back(*item);
    }
    return items;
}

template <class T> T JsonObject::GetOrThrow(const QString& key) const {
    const JsonValue* value = Find(key);
    if (!value)
        throw std::runtime_error(("The given dictionary does not have an entry for " + key).toStdString());
    if (value->IsNull())
        throw std::runtime_error(("The value for " + key + " in the dictionary was null.").toStdString());
    const auto converted = value->To<T>();
    if (!converted)
        throw std::runtime_error(("The value for " + key + " is not of the type that is asked for.").toStdString());
    return *converted;
}
