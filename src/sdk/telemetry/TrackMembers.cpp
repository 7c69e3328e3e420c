#include "sdk/telemetry/TrackMembers.h"

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/core/util/Preconditions.h"

void TrackMembers::operator()(const char* key, const Required& required) {
    if (!_isSample)
        _isValid = Preconditions::NotNullOrEmpty(required.text, key) && _isValid;
    _object[key] = required.text;
}

void TrackMembers::operator()(const Taxonomy& taxonomy) {
    (*this)("kingdom", taxonomy.Kingdom);
    (*this)("phylum", taxonomy.Phylum);
    (*this)("class", taxonomy.Class);
    (*this)("family", taxonomy.Family);
    (*this)("genus", taxonomy.Genus);
}

void TrackMembers::Override(const Taxonomy& taxonomy) {
    (*this)("overrideKingdom", taxonomy.Kingdom);
    (*this)("overridePhylum", taxonomy.Phylum);
    (*this)("overrideClass", taxonomy.Class);
    (*this)("overrideFamily", taxonomy.Family);
    (*this)("overrideGenus", taxonomy.Genus);
}

void TrackMembers::Check(bool isFine, const char* what) {
    if (!_isSample)
        _isValid = Preconditions::True(isFine, what) && _isValid;
}

std::optional<JsonValue> TrackMembers::ToJson(const OrNow& now) {
    return JsonValue(now.time.isValid() ? now.time.toMSecsSinceEpoch() : TimeUtil::CurrentMilliseconds());
}

JsonValue TrackMembers::StrictWord(size_t place, std::span<const char* const> words) {
    return Preconditions::True(place < words.size(), "There is no member {0}", place) ? words[place] : "";
}
