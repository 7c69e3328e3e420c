#include "game/player/AgeGateExperiment.h"

#include "game/foundation/Logger.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"
#include "sdk/core/threading/TimeUtil.h"

#include <algorithm>

namespace {

constexpr auto selectedAgeKey = "AgeGateSelectedAgePrefsKey";
constexpr auto cooldownKey = "AgeGateCooldownPrefsKey";
constexpr auto collectedKey = "AttributesLastCollectedTimestampPrefsKey";
constexpr auto minDobKey = "AttributesMinDOBPrefsKey";
constexpr auto maxDobKey = "AttributesMaxDOBPrefsKey";

constexpr int64_t longestCooldown = 10LL * 365 * 24 * 60 * 60;

constexpr std::array typeNames{"", "date", "binary", "range", "age"};

QString DateOfBirth(int32_t age) {
    return TimeUtil::CurrentDateTime().date().addYears(-std::max(age, 0)).toString(Qt::ISODate);
}

// A bound that cannot be read is open.
RegionalAgeRange RangeOf(const JsonList& bounds) {
    RegionalAgeRange range;
    size_t place = 0;
    for (int32_t* bound : {&range.Min, &range.Max}) {
        const JsonValue* value = place < bounds.size() ? &bounds[place] : nullptr;
        ++place;
        if (value && value->IsNull())
            continue;
        const auto age = value ? value->To<int32_t>() : std::nullopt;
        if (!age)
            Logger::Error("[RegionalAgeRange] Error while parsing: a bound is missing or no number");
        *bound = age.value_or(*bound);
    }
    return range;
}

} // namespace

QString RegionalAgeRange::RangeText() const {
    const QString from = QString::number(std::max(Min, 0));
    return Max == std::numeric_limits<int32_t>::max() ? from + '+' : from + '-' + QString::number(Max);
}

void AgeGateExperiment::Update(const std::optional<Variables>& variables, const QString& variant, int64_t xid) {
    _xid = xid;
    _variant = variant;
    _isInitialized = true;
    JsonObject data;
    for (const auto& [name, text] : variables.value_or(Variables()))
        data[name] = text;
    Logger::Info("[AgeGateExperiment] Variant: " + variant
                 + " Variables: " + (variables ? QString::fromUtf8(Json::Serialize(data)) : ""));
    if (!variables)
        return;
    _data = JsonRecord::Read<AgeGateData>(data);
    ReadRanges();
    ShortenCooldown();
}

// Nobody waits longer than who is refused just now: the device's clock may have been ahead when the wait began. A
// cooldown that is missing ends no wait.
void AgeGateExperiment::ShortenCooldown() {
    const int64_t latestEnd = TimeUtil::CurrentTimestamp() + Cooldown();
    if (Cooldown() > 0 && CooldownEndsAtTimestamp() > latestEnd)
        _prefs.SetLong(cooldownKey, latestEnd);
}

int64_t AgeGateExperiment::Cooldown() const {
    return _data ? std::clamp<int64_t>(_data->cooldown, 0, longestCooldown) : 0;
}

void AgeGateExperiment::ReadRanges() {
    _ranges.clear();
    if (AgeGateType() != ::AgeGateType::Range && AgeGateType() != ::AgeGateType::Age)
        return;
    const JsonValue ranges = Json::Deserialize(_data->ranges.toUtf8());
    if (!ranges.As<JsonList>())
        return Logger::Error("[AgeGateData] Error while parsing the ranges");
    for (const JsonValue& each : *ranges.As<JsonList>()) {
        if (const auto* bounds = each.As<JsonList>())
            _ranges.push_back(RangeOf(*bounds));
        else
            Logger::Error("[RegionalAgeRange] Error while parsing: it is no list");
    }
    std::ranges::sort(_ranges, {}, &RegionalAgeRange::Min);
}

AgeGateType AgeGateExperiment::AgeGateType() const {
    const auto name = std::ranges::find_if(
        typeNames, [&](const char* each) { return _data && *each && _data->type == QLatin1String(each); });
    return name == typeNames.end() ? ::AgeGateType::None : static_cast<::AgeGateType>(name - typeNames.begin());
}

bool AgeGateExperiment::IsCachedAgeAllowedToPlay() const { return IsAllowedToPlay(_prefs.GetLong(selectedAgeKey, -1)); }

// A range is judged by its upper end. Only a refusal makes the player wait.
void AgeGateExperiment::SetAttributes(const RegionalAgeRange& range) {
    _prefs.SetLong(selectedAgeKey, range.Max);
    if (range.Max == std::numeric_limits<int32_t>::max())
        _prefs.DeleteKey(minDobKey);
    else
        _prefs.SetString(minDobKey, DateOfBirth(range.Max));
    _prefs.SetString(maxDobKey, DateOfBirth(range.Min));
    _prefs.SetLong(collectedKey, TimeUtil::CurrentTimestamp());
    Logger::Info("[AgeGateExperiment] Set minDBO:" + MinDob() + " maxDBO:" + MaxDob());
    const bool mustWait = _data && !IsAllowedToPlay(range.Max);
    _prefs.SetLong(cooldownKey, mustWait ? TimeUtil::CurrentTimestamp() + Cooldown() : -1);
    Logger::Info("[AgeGateExperiment] Set Cooldown Ends At: " + QString::number(CooldownEndsAtTimestamp()));
    _prefs.Save(); // or ending the game would end the wait
}

int64_t AgeGateExperiment::CooldownEndsAtTimestamp() const { return _prefs.GetLong(cooldownKey, -1); }

void AgeGateExperiment::ClearCooldown() {
    Logger::Info("[AgeGateExperiment] ClearCooldown");
    _prefs.SetLong(cooldownKey, -1);
}

QString AgeGateExperiment::MinDob() const { return _prefs.GetString(minDobKey); }
QString AgeGateExperiment::MaxDob() const { return _prefs.GetString(maxDobKey); }

std::map<QString, QString> AgeGateExperiment::Attributes() const {
    const int64_t collected = _prefs.GetLong(collectedKey, -1);
    if (collected == -1)
        return {};
    std::map<QString, QString> attributes{{"request.custom.max_DOB", MaxDob()},
                                          {"request.custom.collected_ts", QString::number(collected)}};
    if (!MinDob().isEmpty())
        attributes["request.custom.min_DOB"] = MinDob();
    return attributes;
}

void AgeGateExperiment::Reset() {
    Logger::Info("[AgeGateExperiment] Reset for new session");
    _data.reset();
    _ranges.clear();
    _isInitialized = false;
    _xid = -1;
    if (CooldownEndsAtTimestamp() > TimeUtil::CurrentTimestamp())
        return;
    for (const char* key : {selectedAgeKey, cooldownKey, collectedKey, minDobKey, maxDobKey})
        _prefs.DeleteKey(key);
}
