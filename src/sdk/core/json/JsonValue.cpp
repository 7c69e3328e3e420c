#include "sdk/core/json/JsonValue.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/util/StringUtil.h"

#include <cmath>

namespace {

constexpr size_t manyMembers = 16;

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

QString JsonValue::ToString() const { return Json::SerializeHumanReadable(*this); }

std::optional<bool> JsonValue::ToFlag() const {
    if (const auto* text = As<QString>())
        return StringUtil::TryParseInvariant<bool>(*text);
    const auto number = ToNumber();
    return number ? std::optional(*number != 0) : std::nullopt;
}

std::optional<int64_t> JsonValue::ToWhole() const {
    if (const auto* number = As<int64_t>())
        return *number;
    if (const auto* text = As<QString>())
        return StringUtil::TryParseInvariant<int64_t>(*text);
    const auto number = ToNumber();
    constexpr double end = 9'223'372'036'854'775'808.0;
    if (!number || !(*number >= -end && *number < end))
        return std::nullopt;
    return static_cast<int64_t>(std::nearbyint(*number)); // halves to even
}

std::optional<double> JsonValue::ToNumber() const {
    if (IsNull())
        return 0;
    if (const auto* number = As<double>())
        return *number;
    if (const auto* number = As<int64_t>())
        return static_cast<double>(*number);
    if (const auto* flag = As<bool>())
        return *flag;
    if (const auto* text = As<QString>())
        return StringUtil::TryParseInvariant<double>(*text);
    return std::nullopt;
}

std::optional<QString> JsonValue::ToText() const {
    if (IsNull())
        return QString();
    if (const auto* text = As<QString>())
        return *text;
    if (const auto* flag = As<bool>())
        return StringUtil::ToStringInvariant(*flag);
    if (const auto* number = As<int64_t>())
        return StringUtil::ToStringInvariant(*number);
    if (const auto* number = As<double>())
        return StringUtil::ToStringInvariant(*number);
    return std::nullopt;
}
