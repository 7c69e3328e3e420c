#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "sdk/analytics/YarbService.h"

// Whether the player lets others use personal data, where the law gives that choice.
class CcpaExperiment {
public:
    explicit CcpaExperiment(Prefs& prefs) : _prefs(prefs) {}

    bool ShouldShowDisableData() const { return _variant == "OptedIn" || _variant == "InCaNoStatus"; }
    bool ShouldShowEnableData() const { return _variant == "OptedOut"; }

    // Holds for everybody on this device as soon as one player has said no: advertisements know only the device.
    bool ProhibitsSdk() const { return !OptedOut().empty(); }

    void Update(const YarbAssignment* assignment, int64_t xid);

private:
    std::vector<int64_t> OptedOut() const;

    Prefs& _prefs;
    QString _variant;
};
