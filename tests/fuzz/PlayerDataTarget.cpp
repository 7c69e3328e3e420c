#include "fuzz/FuzzTarget.h"
#include "game/foundation/preferences/PlayerDataFormat.h"

FUZZ_TARGET(PlayerData, PlayerDataFormat::Write({{"flag", true}, {"text", QString("x")}, {"number", 5'000'000'000}}),
            PlayerDataFormat::Write({{"texts", StoredList{"String", {QString("a"), QString("b")}}},
                                     {"gifts",
                                      StoredList{"Gift", {StoredRecord{"Gift", {{"id", 1}, {"none", {}}}}}}}})) {
    try {
        PlayerDataFormat::Read(input);
    } catch (const std::runtime_error&) {
    }
}
