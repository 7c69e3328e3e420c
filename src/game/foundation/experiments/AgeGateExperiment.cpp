#include "game/foundation/experiments/AgeGateExperiment.h"

#include "game/foundation/Logger.h"
#include "sdk/core/json/JsonRecord.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto selectedAgeKey = "AgeGateSelectedAgePrefsKey";
constexpr auto cooldownKey = "AgeGateCooldownPrefsKey";
constexpr auto collectedKey = "AttributesLastCollectedTimestampPrefsKey";
constexpr auto minDobKey = "AttributesMinDOBPrefsKey";
constexpr auto maxDobKey = "AttributesMaxDOBPrefsKey";
constexpr int64_t none = -1;

constexpr std::array typeNames{"", "date", "binary", "range", "age"};

QString YearsAgo(int32_t years) { return TimeUtil::CurrentDateTime().addYears(-years).toString("yyyy-MM-dd"); }

} // namespace

AgeGateType AgeGateTypeExtension::GetAgeGateType(const QString& text) {
    const auto found = std::ranges::find(typeNames, text);
    return found == typeNames.end() ? AgeGateType::None : static_cast<AgeGateType>(found - typeNames.begin());
}

QString AgeGateTypeExtension::GetAgeGateTypeClazz(AgeGateType type) {
    const auto place = static_cast<size_t>(type);
    return place < typeNames.size() ? typeNames[place] : "";
}

RegionalAgeRange RegionalAgeRange::Of(const JsonValue& bounds) {
    RegionalAgeRange range;
    const auto* list = bounds.As<JsonList>();
    size_t place = 0;
    for (int32_t* bound : {&range.Min, &range.Max}) {
        const JsonValue* value = list && place < list->size() ? &(*list)[place] : nullptr;
        ++place;
        if (value && value->IsNull())
            continue;
        const auto age = value ? value->To<int32_t>() : std::nullopt;
        if (!age) {
            Logger::Error("[RegionalAgeRange] Error while parsing: a bound is missing or no number");
            break;
        }
        *bound = *age;
    }
    return range;
}

QString RegionalAgeRange::RangeText() const {
    const QString from = QString::number(Min == OpenMin ? 0 : Min);
    return Max == OpenMax ? from + '+' : from + '-' + QString::number(Max);
}

bool AgeGateExperiment::IsCachedAgeAllowedToPlay() const {
    return IsAllowedToPlay(_prefs.GetLong(selectedAgeKey, none));
}

AgeGateType AgeGateExperiment::AgeGateType() const {
    return _data ? AgeGateTypeExtension::GetAgeGateType(_data->type) : ::AgeGateType::None;
}

void AgeGateExperiment::Update(const YarbAssignment* assignment, int64_t xid) {
    _xid = xid;
    _variant = assignment ? assignment->Variant : QString();
    if (assignment) {
        JsonObject variables;
        for (const auto& [name, text] : assignment->Variables)
            variables[name] = text;
        Logger::Info("[AgeGateExperiment] Variant: " + _variant
                     + " Variables: " + QString::fromUtf8(Json::Serialize(variables)));
        _data = JsonRecord::Read<AgeGateData>(variables);
        _ranges.clear();
        const bool hasRanges = AgeGateType() == ::AgeGateType::Range || AgeGateType() == ::AgeGateType::Age;
        if (hasRanges && RequiresAgeVerification()) {
            const JsonValue ranges = Json::Deserialize(_data->ranges.toUtf8());
            const auto* list = ranges.As<JsonList>();
            if (!list)
                Logger::Error("[AgeGateData] Error while parsing: the ranges are no list");
            for (size_t i = 0; list && i < list->size(); ++i)
                _ranges.push_back(RegionalAgeRange::Of((*list)[i]));
        }
    }
    _isInitialized = true;
    OnInitialized.Raise();
}

int64_t AgeGateExperiment::CooldownEndsAtTimestamp() const { return _prefs.GetLong(cooldownKey, none); }

void AgeGateExperiment::SetCooldownEndsAtTimestamp() {
    const int64_t end = TimeUtil::CurrentTimestamp() + (_data ? _data->cooldown : 0);
    Logger::Info("[AgeGateExperiment] Set Cooldown Ends At: " + QString::number(end));
    _prefs.SetLong(cooldownKey, end);
}

void AgeGateExperiment::ClearCooldown() {
    Logger::Info("[AgeGateExperiment] ClearCooldown");
    _prefs.SetLong(cooldownKey, none);
}

void AgeGateExperiment::SetAttributes(const RegionalAgeRange& range) {
    _prefs.SetLong(selectedAgeKey, range.Max);
    if (range.Max == RegionalAgeRange::OpenMax)
        _prefs.DeleteKey(minDobKey); // that of an earlier answer would contradict this one
    else
        _prefs.SetString(minDobKey, YearsAgo(range.Max));
    _prefs.SetString(maxDobKey, YearsAgo(range.Min == RegionalAgeRange::OpenMin ? 0 : range.Min));
    _prefs.SetLong(collectedKey, TimeUtil::CurrentTimestamp());
    Logger::Info(QString("[AgeGateExperiment] Set minDBO:%1 maxDBO:%2").arg(MinDob(), MaxDob()));
}

std::map<QString, QString> AgeGateExperiment::Attributes() const {
    const int64_t collected = _prefs.GetLong(collectedKey, none);
    if (collected == none)
        return {};
    std::map<QString, QString> attributes{{"request.custom.max_DOB", MaxDob()},
                                          {"request.custom.collected_ts", QString::number(collected)}};
    if (!MinDob().isEmpty())
        attributes["request.custom.min_DOB"] = MinDob();
    return attributes;
}

QString AgeGateExperiment::MinDob() const { return _prefs.GetString(minDobKey); }
QString AgeGateExperiment::MaxDob() const { return _prefs.GetString(maxDobKey); }

void AgeGateExperiment::Reset() {
    Logger::Info("[AgeGateExperiment] Reset for new session");
    _data.reset();
    _ranges.clear();
    _isInitialized = false;
    _xid = -1;
    ClearLocalDataCache();
}

void AgeGateExperiment::ClearLocalDataCache() {
    for (const char* key : {selectedAgeKey, cooldownKey, collectedKey, minDobKey, maxDobKey})
        _prefs.DeleteKey(key);
}
