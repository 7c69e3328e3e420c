#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/json/JsonFragment.h"
#include "sdk/core/json/JsonReader.h"

NAMED_ENUM(JsonPatchKind, add, remove, replace, copy, move, test)

// One step of a JSON Patch document: what is to be done at a path. The steps are read and written, not carried out. No
// build uses it yet: it is there for services that answer with changes.
struct JsonPatchOperation {
    JsonPatchKind Kind = JsonPatchKind::add;
    QString Path;
    QString From;    // of copy and move
    JsonValue Value; // of add, replace and test

    static std::vector<JsonPatchOperation> Parse(const QByteArray& text); // throws ParseException
    static JsonFragment ToJson(const std::vector<JsonPatchOperation>& operations);

    bool operator==(const JsonPatchOperation&) const = default;
};
