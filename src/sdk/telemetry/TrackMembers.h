#pragma once

#include "sdk/core/Record.h"
#include "sdk/core/json/JsonValue.h"

#include <QDateTime>

#include <span>
#include <type_traits>

// An enumeration inside of a report, with the word that each of its members is on the wire:
//
//     TRACK_ENUM(EAction, View, "view", Accept, "accept")
//
// The members count from 0. A number without a member becomes the first word.
#define TRACK_ENUM(Type, ...)                                                             \
    enum class Type : int32_t { FIELDS_EXPAND(TRACK_ENUM_NAME(__VA_ARGS__)) };            \
    friend constexpr auto TrackWords(Type) {                                              \
        return std::to_array<const char*>({FIELDS_EXPAND(TRACK_ENUM_WORD(__VA_ARGS__))}); \
    }
#define TRACK_ENUM_NAME(name, word, ...) name, __VA_OPT__(TRACK_ENUM_NAME_AGAIN FIELDS_PARENS(__VA_ARGS__))
#define TRACK_ENUM_NAME_AGAIN() TRACK_ENUM_NAME
#define TRACK_ENUM_WORD(name, word, ...) word, __VA_OPT__(TRACK_ENUM_WORD_AGAIN FIELDS_PARENS(__VA_ARGS__))
#define TRACK_ENUM_WORD_AGAIN() TRACK_ENUM_WORD

template <class E>
concept TrackEnum = requires { TrackWords(E()); };

// Where a report belongs, from the coarse to the fine.
struct Taxonomy {
    QString Kingdom;
    QString Phylum;
    QString Class;
    QString Family;
    QString Genus;

    bool operator==(const Taxonomy&) const = default;
};

// How a value travels where its type alone does not say so.
template <class T> struct AsText { // a number or flag in quotes; left out if it is absent
    const std::optional<T>& value;
};
template <class T> AsText(const std::optional<T>&) -> AsText<T>;
template <class T> struct OrNull { // sent even without a value, as null
    const T& value;
};
template <class T> OrNull(const T&) -> OrNull<T>;
struct OrNow { // the time of the report, unless another one is told
    const QDateTime& time;
};
struct Required { // without it there is no report
    const QString& text;
};

// What the `Fields` of a report are told to: it names each of its members as it is on the wire.
//
//     void TrackLevel::Fields(TrackMembers& visit) const {
//         visit("level", OrNull{Level});
//         visit("clientDeviceTs", OrNow{ClientDeviceTs});
//     }
//
// An absent value and an empty QString are left out; an optional text may be there and empty. Times are milliseconds.
class TrackMembers {
public:
    TrackMembers() = default;

    // Every member that a report of this type may have, with an empty value of its kind.
    template <class Report> static JsonObject Sample() {
        TrackMembers members;
        members._isSample = true;
        Report().Fields(members);
        return members._object;
    }

    template <class T> void operator()(const char* key, const T& value) {
        if (_isSample)
            _object[key] = SampleOf(value);
        else if (const std::optional<JsonValue> json = ToJson(value))
            _object[key] = *json;
    }
    void operator()(const char* key, const Required& required);
    void operator()(const Taxonomy& taxonomy);
    void Override(const Taxonomy& taxonomy); // the same under "overrideKingdom" and so on

    // The member of an enumeration that is this word, or the first one.
    template <TrackEnum E> static E MemberOf(const QString& word) {
        constexpr auto words = TrackWords(E());
        const auto* found = std::ranges::find_if(words, [&](const char* each) { return word == each; });
        return static_cast<E>(found == words.end() ? 0 : found - words.begin());
    }

    void Check(bool isFine, const char* what); // of the report; one that fails refuses it

    bool IsValid() const { return _isValid; }
    const JsonObject& Object() const { return _object; }

private:
    using Json = std::optional<JsonValue>;

    static Json ToJson(const char* text) { return JsonValue(text); }
    static Json ToJson(const QString& text) { return text.isEmpty() ? Json() : Json(text); }
    static Json ToJson(const QDateTime& time) { return time.isValid() ? Json(time.toMSecsSinceEpoch()) : Json(); }
    static Json ToJson(const OrNow& now);
    template <class T> static Json ToJson(const std::optional<T>& value) { return value ? Json(Held(*value)) : Json(); }
    template <class T> static Json ToJson(const AsText<T>& text) {
        if (!text.value)
            return {};
        if constexpr (std::is_same_v<T, bool>)
            return JsonValue(*text.value ? "true" : "false");
        else
            return JsonValue(QString::number(static_cast<int64_t>(*text.value)));
    }
    template <class T> static Json ToJson(const OrNull<T>& value) {
        if constexpr (TrackEnum<T>)
            return StrictWord(static_cast<size_t>(value.value), TrackWords(T()));
        else if constexpr (std::is_same_v<T, QString>)
            return value.value.isNull() ? JsonValue() : JsonValue(value.value);
        else if constexpr (requires { value.value.has_value(); })
            return value.value ? Held(*value.value) : JsonValue();
        else
            return Held(value.value);
    }

    template <class T> static JsonValue Held(const T& value) {
        if constexpr (TrackEnum<T>)
            return Word(static_cast<size_t>(value), TrackWords(T()));
        else if constexpr (std::is_enum_v<T>)
            return static_cast<int64_t>(value);
        else if constexpr (std::is_same_v<T, bool>)
            return value;
        else if constexpr (std::is_floating_point_v<T>)
            return static_cast<double>(value);
        else if constexpr (std::is_integral_v<T>)
            return static_cast<int64_t>(value);
        else if constexpr (std::is_same_v<T, std::vector<int64_t>>)
            return JsonList(value.begin(), value.end());
        else
            return JsonValue(value);
    }
    static JsonValue Word(size_t place, std::span<const char* const> words) {
        return words[place < words.size() ? place : 0];
    }

    static JsonValue StrictWord(size_t place, std::span<const char* const> words); // calls have none for a wrong number

    template <class T> static JsonValue SampleOf(const std::optional<T>&) { return Held(T()); }
    template <class T> static JsonValue SampleOf(const OrNull<T>&) {
        if constexpr (requires(T value) { value.has_value(); })
            return Held(typename T::value_type());
        else
            return Held(T());
    }
    static JsonValue SampleOf(const QDateTime&) { return 0; }
    static JsonValue SampleOf(const OrNow&) { return 0; }
    template <class T> static JsonValue SampleOf(const T&) { return ""; }

    JsonObject _object;
    bool _isValid = true;
    bool _isSample = false;
};
