#include "game/player/CcpaExperiment.h"

namespace {

constexpr auto optedOutKey = "ccpaOptedOutKey-{0}"; // just so, also on the devices that have it

} // namespace

std::vector<int64_t> CcpaExperiment::OptedOut() const {
    const JsonValue stored = Json::Deserialize(_prefs.GetString(optedOutKey).toUtf8());
    const auto* users = stored.As<JsonObject>();
    return users ? users->GetListOf<int64_t>("ids") : std::vector<int64_t>();
}

void CcpaExperiment::Update(const YarbAssignment* assignment, int64_t xid) {
    _variant = assignment ? assignment->Variant : QString();
    if (xid == 0 || (!ShouldShowDisableData() && !ShouldShowEnableData()))
        return;
    std::vector<int64_t> ids = OptedOut();
    std::erase(ids, xid);
    if (ShouldShowEnableData())
        ids.push_back(xid);
    _prefs.SetString(optedOutKey,
                     QString::fromUtf8(Json::Serialize(JsonObject{{"ids", JsonList(ids.begin(), ids.end())}})));
}
