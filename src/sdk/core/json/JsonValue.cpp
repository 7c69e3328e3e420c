#include "sdk/core/json/JsonValue.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

namespace {

constexpr size_t manyMembers = 16;

std::optional<double> ToDouble(const JsonValue& value) {
    if (const auto* number = value.As<double>())
        return *number;
    if (const auto* number = value.As<int64_t>())
        return static_cast<double>(*number);
    if (const auto* flag = value.As<bool>())
        return *flag;
    if (const auto* text = value.As<QString>()) {
        bool isNumber = false;
        const double number = text->trimmed().toDouble(&isNumber);
        return isNumber ? std::optional(number) : std::nullopt;
    }
    return std::nullopt;
}

std::optional<int64_t> ToLong(const JsonValue& value) {
    if (const auto* number = value.As<int64_t>())
        return *number;
    if (const auto* text = value.As<QString>()) {
        bool isNumber = false;
        const qlonglong number = text->trimmed().toLongLong(&isNumber);
        return isNumber ? std::optional<int64_t>(number) : std::nullopt;
    }
    const auto number = ToDouble(value);
    constexpr double end = 9'223'372'036'854'775'808.0;
    if (!number || !(*number >= -end && *number < end))
        return std::nullopt;
    return static_cast<int64_t>(std::nearbyint(*number)); // halves to even
}

} // namespace

JsonObject::JsonObject() = default;
JsonObject::JsonObject(const JsonObject&) = default;
JsonObject::JsonObject(JsonObject&&) noexcept = default;
JsonObject& JsonObject::operator=(const JsonObject&) = default;
JsonObject& JsonObject::operator=(JsonObject&&) noexcept = default;
JsonObject::~JsonObject() = default;

JsonObject::JsonObject(std::initializer_list<JsonMember> members) {
    for (const auto& [key, value] : members)
        (*this)[key] = value;
}

JsonValue& JsonObject::operator[](const QString& key) {
    if (const JsonValue* found = Find(key))
        return const_cast<JsonValue&>(*found);
    _members.push_back({key, JsonValue()});
    if (_members.size() == manyMembers) {
        for (size_t i = 0; i < _members.size(); ++i)
            _places.emplace(_members[i].Name, i);
    } else if (_members.size() > manyMembers) {
        _places.emplace(key, _members.size() - 1);
    }
    return _members.back().Value;
}

const JsonValue* JsonObject::Find(const QString& key) const {
    if (!_places.empty()) {
        const auto place = _places.find(key);
        return place == _places.end() ? nullptr : &_members[place->second].Value;
    }
    for (const auto& [name, value] : _members) {
        if (name == key)
            return &value;
    }
    return nullptr;
}

void JsonObject::Remove(const QString& key) {
    if (!Contains(key))
        return;
    const auto members = std::exchange(_members, {});
    _places.clear();
    for (const JsonMember& member : members) {
        if (member.Name != key)
            (*this)[member.Name] = member.Value;
    }
}

bool JsonObject::IsEmpty() const { return _members.empty(); }

bool JsonObject::operator==(const JsonObject& other) const { return _members == other._members; }

int64_t JsonObject::GetLong(const QString& key, int64_t otherwise) const {
    const JsonValue* value = Find(key);
    return value ? ToLong(*value).value_or(otherwise) : otherwise;
}

int32_t JsonObject::GetInt(const QString& key, int32_t otherwise) const {
    const int64_t number = GetLong(key, otherwise);
    const bool fits = number >= std::numeric_limits<int32_t>::min() && number <= std::numeric_limits<int32_t>::max();
    return fits ? static_cast<int32_t>(number) : otherwise;
}

double JsonObject::GetDouble(const QString& key, double otherwise) const {
    const JsonValue* value = Find(key);
    return value ? ToDouble(*value).value_or(otherwise) : otherwise;
}

bool JsonObject::GetBool(const QString& key, bool otherwise) const {
    const JsonValue* value = Find(key);
    if (!value)
        return otherwise;
    if (const auto* text = value->As<QString>()) {
        const bool isTrue = text->trimmed().compare("true", Qt::CaseInsensitive) == 0;
        return isTrue || (text->trimmed().compare("false", Qt::CaseInsensitive) != 0 && otherwise);
    }
    const auto number = ToDouble(*value);
    return number ? *number != 0 : otherwise;
}

QString JsonObject::GetString(const QString& key, const QString& otherwise) const {
    const JsonValue* value = Find(key);
    if (!value)
        return otherwise;
    if (const auto* text = value->As<QString>())
        return *text;
    if (const auto* flag = value->As<bool>())
        return *flag ? "True" : "False";
    if (const auto* number = value->As<int64_t>())
        return QString::number(*number);
    if (const auto* number = value->As<double>())
        return QString::number(*number, 'G', 15);
    return otherwise;
}

const JsonObject& JsonObject::GetObject(const QString& key) const {
    static const JsonObject none;
    const JsonValue* value = Find(key);
    const auto* object = value ? value->As<JsonObject>() : nullptr;
    return object ? *object : none;
}

const JsonList& JsonObject::GetList(const QString& key) const {
    static const JsonList none;
    const JsonValue* value = Find(key);
    const auto* list = value ? value->As<JsonList>() : nullptr;
    return list ? *list : none;
}
