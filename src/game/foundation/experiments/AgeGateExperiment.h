#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "sdk/analytics/YarbService.h"

NAMED_ENUM(AgeGateType, None, Date, Binary, Range, Age)

struct AgeGateTypeExtension {
    static AgeGateType GetAgeGateType(const QString& text); // "range"; None for any other text
    static QString GetAgeGateTypeClazz(AgeGateType type);   // the class of its events in the telemetry
};

// Ages that a player can choose from, both ends included.
struct RegionalAgeRange {
    static constexpr int32_t OpenMin = std::numeric_limits<int32_t>::min();
    static constexpr int32_t OpenMax = std::numeric_limits<int32_t>::max();

    static RegionalAgeRange Of(const JsonValue& bounds); // [13, 17], or [18, null]

    int32_t Min = OpenMin;
    int32_t Max = OpenMax;

    QString RangeText() const; // "13-17", "18+"
};

struct AgeGateData {
    int32_t min_age = 0; // from which on somebody may play
    bool show = false;
    int64_t cooldown = 0; // in seconds, after an answer
    QString ranges;
    QString version;
    QString type;

    FIELDS(min_age, show, cooldown, ranges, version, type)
};

// Whether the player must tell his age before he plays, and what he has answered. The rules come from the experiment
// service; without them nobody is asked. Only the range is kept, never a birthday.
class AgeGateExperiment {
public:
    explicit AgeGateExperiment(Prefs& prefs) : _prefs(prefs) {}

    bool IsInitialized() const { return _isInitialized; } // a fetch has ended, however it ended
    Event<> OnInitialized;

    bool RequiresAgeVerification() const { return _data && _data->show && !IsCachedAgeAllowedToPlay(); }
    bool IsCachedAgeAllowedToPlay() const;
    bool IsAllowedToPlay(int64_t age) const { return _data && age >= _data->min_age; }

    ::AgeGateType AgeGateType() const;
    const std::vector<RegionalAgeRange>& AgeRanges() const { return _ranges; }
    const QString& YarbVariant() const { return _variant; }
    int64_t Xid() const { return _xid; }

    // After an answer the player waits before he may give another one.
    void SetCooldownEndsAtTimestamp();
    void ClearCooldown();
    bool IsInCooldown() const { return CooldownEndsAtTimestamp() >= 0; } // also when its end has passed
    int64_t CooldownEndsAtTimestamp() const;                             // -1 for none

    void SetAttributes(const RegionalAgeRange& range); // his answer
    std::map<QString, QString> Attributes() const;     // for the experiment service; nothing before an answer
    QString MinDob() const;
    QString MaxDob() const;

    void Update(const YarbAssignment* assignment, int64_t xid);
    void Reset(); // at a logout
    void ClearLocalDataCache();

private:
    Prefs& _prefs;
    bool _isInitialized = false;
    QString _variant;
    int64_t _xid = -1;
    std::optional<AgeGateData> _data;
    std::vector<RegionalAgeRange> _ranges;
};
