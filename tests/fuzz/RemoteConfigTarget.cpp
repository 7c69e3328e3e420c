#include "fuzz/FuzzTarget.h"
#include "sdk/analytics/YarbService.h"
#include "sdk/core/storage/Preferences.h"
#include "support/AnsweringClient.h"

FUZZ_TARGET(
    RemoteConfig,
    R"({"data":[{"experiment":"a","variant":"1","variables":{"x":"2","y":null},"eventPayload":"p"},{"error":{"a":"x"}}]})") {
    static Preferences preferences;
    static const DeviceInfo device{preferences, "okey", "1.0.0"};
    AnsweringClient platform;
    platform.Answer(QString::fromUtf8(input));
    YarbService service{platform, device};
    service.Assignments({.Experiments = {"a", "b"}});
}
