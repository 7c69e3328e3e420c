#include "engine/kit/Portraits.h"

#include <array>

QString Portraits::NameOf(const QString& userId) {
    constexpr std::array people{
        "man-short-beard",       "woman-round-glasses", "grandfather-flat-cap",   "woman-long-brown-hair",
        "man-wool-hat",          "woman-violet-scarf",  "student-square-glasses", "woman-red-ponytail",
        "man-moustache-glasses", "woman-big-curls",     "man-sport-cap",          "grandmother-white-bun",
        "man-red-beard",         "woman-green-beret",   "captain-white-beard",    "woman-short-grey-hair"};
    const qlonglong id = userId.toLongLong();
    const bool isComputer = id >= -4 && id <= -1;
    return isComputer ? "owl" : people[static_cast<size_t>(std::abs(id)) % people.size()];
}

QString Portraits::FrameOf(int frameId) {
    constexpr std::array frames{"gold", "silver", "bronze", "teal"};
    return frames[static_cast<size_t>(frameId) % frames.size()];
}
