#include "engine/kit/Portraits.h"

#include "game/foundation/util/Formats.h"
#include "game/messages/TableRecords.h"
#include "game/social/UserProfilePreferencesManager.h"

#include <array>

namespace {

constexpr int photoSize = 256; // one for all places, so that it comes once

} // namespace

QString Faces::NameOf(const QString& userId, const QString& name, int mostLetters) {
    if (Find())
        return Instance()._profiles.NameFormat(userId, name, mostLetters);
    return mostLetters < 0 ? Formats::NameFormat(name) : Formats::NameFormat(name, mostLetters);
}

QString Faces::PhotoOf(const QString& userId) {
    return Find() && !userId.isEmpty() ? Instance()._profiles.GetAvatarUrl(userId, photoSize) : "";
}

QString Portraits::nameOf(const QString& userId) const {
    if (userId.toLongLong() == 0) // nobody, or one who has no account yet
        return "default";
    constexpr std::array people{
        "man-short-beard",       "woman-round-glasses", "grandfather-flat-cap",   "woman-long-brown-hair",
        "man-wool-hat",          "woman-violet-scarf",  "student-square-glasses", "woman-red-ponytail",
        "man-moustache-glasses", "woman-big-curls",     "man-sport-cap",          "grandmother-white-bun",
        "man-red-beard",         "woman-green-beret",   "captain-white-beard",    "woman-short-grey-hair"};
    if (Player{.UserId = userId}.IsAIPlayer())
        return "owl";
    return people[static_cast<size_t>(std::abs(userId.toLongLong())) % people.size()];
}

QString Portraits::FrameOf(int frameId) {
    constexpr std::array frames{"gold", "silver", "bronze", "teal"};
    return frames[static_cast<size_t>(frameId) % frames.size()];
}

#include "moc_Portraits.cpp"
