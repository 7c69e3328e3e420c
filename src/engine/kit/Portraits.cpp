#include "engine/kit/Portraits.h"

#include "engine/content/Content.h"
#include "engine/content/RemoteContent.h"
#include "game/foundation/util/Formats.h"
#include "game/messages/TableRecords.h"
#include "game/social/Catalogues.h"
#include "game/social/UserProfilePreferencesManager.h"
#include "sdk/core/Saturated.h"

#include <array>

namespace {

constexpr auto usualFrame = "gold";
constexpr int photoSize = 256; // the same everywhere, so that a photo is fetched once

} // namespace

Faces::Faces(UserProfilePreferencesManager& profiles, const FramesManager& frames)
    : _profiles(profiles),
      _frames(frames) {
    profiles.OnChanged.Subscribe(lifetime, [this] { changed.Raise(); });
}

QString Faces::NameOf(const QString& userId, const QString& name, int mostLetters) {
    if (Find())
        return Instance()._profiles.NameFormat(userId, name, mostLetters);
    return mostLetters < 0 ? Formats::NameFormat(name) : Formats::NameFormat(name, mostLetters);
}

QString Faces::PhotoOf(const QString& userId) {
    return Find() && !userId.isEmpty() ? Instance()._profiles.GetAvatarUrl(userId, photoSize) : "";
}

QString Portraits::nameOf(const QString& userId) const {
    if (userId.toLongLong() == 0) // nobody, or a player without an account yet
        return "default";
    constexpr std::array people{
        "man-short-beard",       "woman-round-glasses", "grandfather-flat-cap",   "woman-long-brown-hair",
        "man-wool-hat",          "woman-violet-scarf",  "student-square-glasses", "woman-red-ponytail",
        "man-moustache-glasses", "woman-big-curls",     "man-sport-cap",          "grandmother-white-bun",
        "man-red-beard",         "woman-green-beret",   "captain-white-beard",    "woman-short-grey-hair"};
    if (Player{.UserId = userId}.IsAIPlayer())
        return "owl";
    return people[static_cast<size_t>(Saturated::Magnitude(userId.toLongLong())) % people.size()];
}

Portraits::Portraits() {
    if (Faces* faces = Faces::Find())
        faces->changed.Subscribe(_lifetime, [this] { Q_EMIT facesChanged(); });
}

// A table asks in every frame, so a path that was found is kept; a missing picture may still be downloaded.
QString Portraits::artOf(const QString& folder, const QString& downloaded, const QString& name) {
    static std::map<QString, QString> found;
    const QString wanted = folder + '/' + name;
    if (const auto known = found.find(wanted); known != found.end())
        return known->second;
    if (!RemoteContent::IsPlainName(name))
        return "";
    if (QFile::exists(ContentPath("art/" + wanted + ".svg")))
        return found[wanted] = wanted;
    const RemoteContent* remote = RemoteContent::Find();
    const QString path = downloaded + '/' + name;
    return remote && !remote->FileOf(path).isEmpty() ? found[wanted] = path : "";
}

QString Portraits::FrameOf(int frameId, const QString& cup) {
    const bool isChosen = frameId != UserProfilePreferencesManager::DefaultFrame || cup.isEmpty();
    const Frame* frame = isChosen && Faces::Find() ? Faces::Instance()._frames.GetFrame(frameId) : nullptr;
    const QString art = frame ? artOf("people/frames", "Remote/ProfileFrameImages", frame->profile_frame_image) : "";
    return !art.isEmpty() ? art : cup.isEmpty() ? usualFrame : cup;
}

#include "moc_Portraits.cpp"
