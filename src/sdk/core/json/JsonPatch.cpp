#include "sdk/core/json/JsonPatch.h"

namespace {

bool HasValue(JsonPatchKind kind) {
    return kind == JsonPatchKind::add || kind == JsonPatchKind::replace || kind == JsonPatchKind::test;
}

JsonPatchKind KindOf(const QString& name) {
    if (const auto kind = ValueNamed<JsonPatchKind>(name))
        return *kind;
    throw std::runtime_error(("Unexpected operation type: " + name).toStdString());
}

JsonPatchOperation ParseOne(JsonReader& reader) {
    JsonPatchOperation operation;
    QString name;
    if (!reader.ReadObjectStart())
        throw std::runtime_error("Unexpected operation type: null");
    while (const auto key = reader.ReadKey()) {
        if (*key == "op")
            name = reader.ReadString().value_or(QString());
        else if (*key == "path")
            operation.Path = reader.ReadString().value_or(QString());
        else if (*key == "from")
            operation.From = reader.ReadString().value_or(QString());
        else if (*key == "value")
            operation.Value = reader.ReadObject();
        else
            reader.IgnoreObject();
    }
    operation.Kind = KindOf(name);
    return operation;
}

} // namespace

std::vector<JsonPatchOperation> JsonPatchOperation::Parse(const QByteArray& text) {
    std::vector<JsonPatchOperation> operations;
    JsonReader reader(text);
    if (!reader.ReadArrayStart())
        return operations;
    for (bool goesOn = reader.ReadArrayInitial(); goesOn; goesOn = reader.ReadArrayNext())
        operations.push_back(ParseOne(reader));
    return operations;
}

JsonFragment JsonPatchOperation::ToJson(const std::vector<JsonPatchOperation>& operations) {
    JsonFragment fragment;
    fragment.ArrayBegin();
    for (const JsonPatchOperation& operation : operations) {
        fragment.ObjectBegin();
        fragment.Put("op", NameOf(operation.Kind));
        if (operation.Kind == JsonPatchKind::copy || operation.Kind == JsonPatchKind::move)
            fragment.Put("from", operation.From);
        fragment.Put("path", operation.Path);
        if (HasValue(operation.Kind))
            fragment.PutSerialized("value", Json::Serialize(operation.Value));
        fragment.ObjectEnd();
    }
    fragment.ArrayEnd();
    return fragment;
}
