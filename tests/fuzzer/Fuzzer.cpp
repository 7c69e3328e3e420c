#include "fuzz/FuzzTarget.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

// `OKEY_FUZZ=Frames okey_fuzz -max_total_time=3600` runs clang's fuzzer on one target.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const FuzzTarget& target = []() -> const FuzzTarget& {
        const std::string_view name = qEnvironmentVariableIsSet("OKEY_FUZZ") ? std::getenv("OKEY_FUZZ") : "";
        const auto found = std::ranges::find(FuzzTarget::All(), name, &FuzzTarget::name);
        if (found != FuzzTarget::All().end())
            return *found;
        std::puts("Set OKEY_FUZZ to one of:");
        for (const FuzzTarget& each : FuzzTarget::All())
            std::puts(each.name);
        std::exit(1);
    }();
    target.run(QByteArray(reinterpret_cast<const char*>(data), static_cast<qsizetype>(size)));
    return 0;
}
