#pragma once

#include "sdk/telemetry/TrackServiceBase.h"

// One event of a purchase's way. What is null is left out, what is empty is sent so.
struct PurchaseReport {
    const char* Name;
    QString Kingdom;
    QString Phylum;
    QString Class = {};
    QString Family = {};
    QString Genus = {};
    QString Milestone = {};
    std::optional<int64_t> Value = 1;
};

// The telemetry of purchases. It never holds a token, a signature or a receipt.
class PurchaseReports {
public:
    explicit PurchaseReports(TrackServiceBase& track);

    void Send(const PurchaseReport& report) const;

    const QString SessionId; // of this run of the game

private:
    TrackServiceBase& _track;
};
