#include "fuzz/FuzzTarget.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t longest); // the fuzzer's own

namespace {

const FuzzTarget& ChosenTarget() {
    static const FuzzTarget& target = []() -> const FuzzTarget& {
        const std::string_view name = qEnvironmentVariableIsSet("OKEY_FUZZ") ? std::getenv("OKEY_FUZZ") : "";
        const auto found = std::ranges::find(FuzzTarget::All(), name, &FuzzTarget::name);
        if (found != FuzzTarget::All().end())
            return *found;
        std::fputs("Set OKEY_FUZZ to one of:\n", stderr);
        for (const FuzzTarget& each : FuzzTarget::All())
            std::fprintf(stderr, "%s\n", each.name);
        std::_Exit(1); // else the fuzzer takes it for a crash
    }();
    return target;
}

} // namespace

// `OKEY_FUZZ=Frames okey_fuzz -max_total_time=3600` runs clang's fuzzer on one target.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    ChosenTarget().run(QByteArray(reinterpret_cast<const char*>(data), static_cast<qsizetype>(size)));
    return 0;
}

// Now and then it begins anew with one of the target's good inputs.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t longest, unsigned int random) {
    constexpr unsigned int restInBetween = 50;
    const QByteArrayList& seeds = ChosenTarget().seeds;
    if (random % restInBetween == 0) {
        const QByteArray& seed = seeds[random / restInBetween % seeds.size()];
        size = std::min(longest, static_cast<size_t>(seed.size()));
        std::copy_n(seed.begin(), size, data);
    }
    return LLVMFuzzerMutate(data, size, longest);
}
