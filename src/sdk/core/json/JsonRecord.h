#pragma once

#include "sdk/core/Record.h"
#include "sdk/core/json/JsonValue.h"

// A record from a JSON object, by the names of its fields. What is missing or of another kind keeps its default, as
// with everything that a web service says.
struct JsonRecord {
    template <Record T> static T Read(const JsonObject& object) {
        T record;
        ReadInto(record, object);
        return record;
    }

    template <Record T> static std::vector<T> ReadList(const JsonList& list) {
        std::vector<T> records;
        for (const JsonValue& item : list) {
            if (const auto* object = item.As<JsonObject>())
                records.push_back(Read<T>(*object));
        }
        return records;
    }

private:
    template <Record T> static void ReadInto(T& record, const JsonObject& object) {
        Reader reader{object};
        record.Fields(reader);
    }

    struct Reader {
        const JsonObject& object;

        template <class T> void operator()(const char* name, T& field) const {
            const JsonValue* value = object.Find(name);
            if (value && !value->IsNull())
                Set(name, *value, field);
        }

        template <class T> void Set(const char* name, const JsonValue& value, T& field) const {
            if constexpr (std::is_same_v<T, bool>) {
                field = object.GetBool(name, field);
            } else if constexpr (std::is_enum_v<T>) {
                field = static_cast<T>(object.GetInt(name, static_cast<int32_t>(field)));
            } else if constexpr (std::is_same_v<T, int32_t>) {
                field = object.GetInt(name, field);
            } else if constexpr (std::is_integral_v<T>) {
                field = static_cast<T>(object.GetLong(name, field));
            } else if constexpr (std::is_floating_point_v<T>) {
                field = static_cast<T>(object.GetDouble(name, field));
            } else if constexpr (std::is_same_v<T, QString>) {
                field = object.GetString(name, field);
            } else if constexpr (Record<T>) {
                if (const auto* nested = value.As<JsonObject>())
                    ReadInto(field, *nested); // its owner may have given it other defaults
            } else if constexpr (requires { field.has_value(); }) {
                Set(name, value, field.emplace());
            } else if (const auto* list = value.As<JsonList>()) {
                using Item = typename T::value_type;
                if constexpr (Record<Item>) {
                    field = ReadList<Item>(*list);
                } else {
                    field.clear();
                    for (const JsonValue& item : *list)
                        Reader{JsonObject{{"item", item}}}("item", field.emplace_back());
                }
            }
        }
    };
};
