#include "sdk/ads/AdsPlatform.h"

std::shared_ptr<PlatformObject> AdsPlatform::New(const QString& className, const PlatformValues& arguments) {
    return ValueOr<std::shared_ptr<PlatformObject>>(Call(className, "new", arguments), nullptr);
}

Task<bool> AdsPlatform::CheckAuthorization() { co_return true; }

Task<AdsMessage> AdsPlatform::Next(QStringList names) {
    TaskSource<AdsMessage> next;
    Lifetime waiting;
    received.Subscribe(waiting, [&next, names](const AdsMessage& message) {
        if (names.contains(message.Name))
            next.Set(message);
    });
    const Task<AdsMessage> answer = next.GetTask();
    co_return co_await answer;
}
