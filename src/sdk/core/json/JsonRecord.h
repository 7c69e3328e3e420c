#pragma once

#include "sdk/core/Record.h"
#include "sdk/core/json/JsonValue.h"

// A record from a JSON object, by the names of its fields. What is missing or of another kind keeps its default, as
// with everything that a web service says. In a list, items that are no objects are left out; a list of optional
// records keeps their places.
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
                Set(*value, field);
        }
    };

    // False for a value of another kind.
    template <class T> static bool Set(const JsonValue& value, T& field) {
        if constexpr (Record<T>) {
            const auto* object = value.As<JsonObject>();
            if (object)
                ReadInto(field, *object); // its owner may have given it other defaults
            return object;
        } else if constexpr (std::is_enum_v<T>) {
            const auto number = value.To<int32_t>();
            field = static_cast<T>(number.value_or(static_cast<int32_t>(field)));
            return number.has_value();
        } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, QString>) {
            const auto converted = value.To<T>();
            field = converted.value_or(field);
            return converted.has_value();
        } else if constexpr (requires { field.has_value(); }) {
            typename T::value_type held{};
            const bool isSet = Set(value, held);
            if (isSet)
                field = std::move(held);
            return isSet;
        } else {
            const auto* list = value.As<JsonList>();
            if (list)
                SetItems(*list, field);
            return list;
        }
    }

    template <class T> static void SetItems(const JsonList& list, T& field) {
        if constexpr (Record<typename T::value_type>) {
            field = ReadList<typename T::value_type>(list);
        } else {
            field.clear();
            for (const JsonValue& item : list) {
                auto& added = field.emplace_back();
                if (!item.IsNull())
                    Set(item, added);
            }
        }
    }
};
