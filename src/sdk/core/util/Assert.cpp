#include "sdk/core/util/Assert.h"

#include <mutex>

namespace {

std::mutex assertLock;
std::function<void(const AssertionException&)> assertCallback;

} // namespace

void Assert::Fail(const QString& message) {
    const AssertionException exception(("Assertion Failed! " + message).toStdString());
    const std::scoped_lock guard(assertLock);
    if (!assertCallback)
        throw exception;
    assertCallback(exception);
}

void Assert::EnableAssertCallback(std::function<void(const AssertionException&)> callback) {
    const std::scoped_lock guard(assertLock);
    assertCallback.swap(callback);
}
