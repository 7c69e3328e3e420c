#pragma once

#include "sdk/core/json/Json.h"

#include <concepts>
#include <optional>
#include <type_traits>
#include <vector>

// A piece of JSON, written front to back:
//
//     JsonFragment event;
//     event.Put("name", name);
//     event.Put("level", 7);   // "name":"…","level":7
//
// It may hold bare members without the braces around them, and takes other fragments in as they are. Writing out of
// order, such as a value where a key is due, throws std::logic_error.
class JsonFragment {
public:
    JsonFragment() = default;
    explicit JsonFragment(std::same_as<bool> auto prettyPrint) : _prettyPrint(prettyPrint) {} // no text is a bool
    explicit JsonFragment(const QByteArray& text, bool prettyPrint = false) : JsonFragment(prettyPrint) {
        WriteSerialized(text);
    }

    void ObjectBegin() { Begin('{'); }
    void ObjectEnd() { End('{'); }
    void ArrayBegin() { Begin('['); }
    void ArrayEnd() { End('['); }
    void ObjectKey(const QString& key);

    void WriteNull() { WriteValue("null"); }
    template <class T> void Write(const T& value) {
        if constexpr (std::is_same_v<T, JsonFragment>)
            WriteVerbatim(value._text);
        else if constexpr (std::is_same_v<T, bool>)
            WriteValue(value ? "true" : "false");
        else if constexpr (std::is_floating_point_v<T>)
            WriteNumber(value, std::is_same_v<T, float> ? 7 : 15);
        else if constexpr (std::is_integral_v<T>)
            WriteValue(QByteArray::number(value));
        else if constexpr (std::is_same_v<T, std::optional<QString>>)
            value ? WriteText(*value) : WriteNull();
        else
            WriteText(value);
    }

    // Takes over JSON that somebody else wrote, laid out anew. Malformed text throws std::invalid_argument. What it
    // leaves open stays open for what is written next.
    void WriteSerialized(const QByteArray& text);

    void PutNull(const QString& key) { ObjectKey(key), WriteNull(); }
    template <class T> void Put(const QString& key, const T& value) { ObjectKey(key), Write(value); }
    void PutSerialized(const QString& key, const QByteArray& text) { ObjectKey(key), WriteSerialized(text); }

    const QByteArray& ToString() const { return _text; }
    bool operator==(const JsonFragment& other) const { return _text == other._text; }

private:
    class Splice;

    void Begin(char bracket);
    void End(char bracket);
    void WriteText(const QString& text);
    void WriteNumber(double number, int digits);
    void WriteValue(const QByteArray& text);
    void WriteVerbatim(const QByteArray& text);
    void BeforeValue();
    void AfterValue();
    void BreakLine();

    QByteArray _text;
    std::vector<char> _groups; // the open brackets
    bool _prettyPrint = false;
    bool _isCommaDue = false;
    bool _isKeyWritten = false;
};
