/*
 * Passes purchase events on to the tracking service in one common shape. The service is held by
 * reference and must outlive this object.
 */
#include "sdk/payments/PurchaseReports.h"

#include <QUuid>

PurchaseReports::PurchaseReports(TrackServiceBase& track)
    : SessionId("s-" + QUuid::createUuid().toString(QUuid::WithoutBraces)),
      _track(track) {}

void PurchaseReports::Send(const PurchaseReport& report) const {
    _track.LogEvent(TrackEventBuilder(report.Name, "1.0.0")
                        .Datum("counter", "inAppPurchase")
                        .Datum("value", report.Value ? JsonValue(*report.Value) : JsonValue())
                        .Datum("kingdom", report.Kingdom)
                        .Datum("phylum", report.Phylum)
                        .DatumIfSet("class", report.Class)
                        .DatumIfSet("family", report.Family)
                        .DatumIfSet("genus", report.Genus)
                        .DatumIfSet("milestone", report.Milestone)
                        .Build());
}
