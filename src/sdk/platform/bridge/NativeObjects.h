#pragma once

#include <QStringList>

#include <functional>
#include <memory>

// An object of the platform's own language, such as the one that speaks to its store. Its methods take texts and answer
// nothing: what there is to say comes through `PluginCallbackBridge`, in a later frame.
class NativeObject {
public:
    NativeObject() = default;
    NativeObject(const NativeObject&) = delete;
    NativeObject& operator=(const NativeObject&) = delete;
    virtual ~NativeObject() = default;

    virtual void Call(const QString& method, const QStringList& arguments = {}) = 0;
};

// Makes one by the name of its class; null where the platform has none.
using NativeObjects =
    std::function<std::unique_ptr<NativeObject>(const QString& className, const QStringList& arguments)>;
