#pragma once

#include "sdk/telemetry/TrackServiceBase.h"

// One event on the way of a purchase. Null fields are left out, empty ones are sent.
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
