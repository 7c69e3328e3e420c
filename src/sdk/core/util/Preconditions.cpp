#include "sdk/core/util/Preconditions.h"

#include "sdk/core/logging/Log.h"

#include <mutex>

class PreconditionsFail; // the name of the log

namespace {

std::mutex callbackLock;
std::function<void(const QString&)> failCallback;

} // namespace

void Preconditions::EnablePreconditionFailCallback(std::function<void(const QString&)> callback) {
    const std::scoped_lock guard(callbackLock);
    failCallback.swap(callback);
}

PreconditionsResult Preconditions::LogFailure(const char* defaultText, const QString& message) {
    QString text = QString("Precondition Failed! ") + defaultText;
    if (!message.isEmpty())
        text += ' ' + message;
    Log<PreconditionsFail>::Error(text);
    std::unique_lock guard(callbackLock);
    const auto callback = failCallback;
    guard.unlock();
    if (callback)
        callback(text);
    return PreconditionsResult(text);
}
