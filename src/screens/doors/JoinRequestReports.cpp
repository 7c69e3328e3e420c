#include "screens/doors/JoinRequestReports.h"

#include "game/lobby/GameReports.h"
#include "game/player/analytics/Analytics.h"
#include "game/social/SocialPackageManager.h"

namespace {

const char* KindOf(const JoinVoiceBasicRequestModel& request) { return request.IsSocialTable ? "encrypted" : "voiced"; }

AnalyticsEvent EventOf(const Client& client, const JoinVoiceBasicRequestModel& request) {
    AnalyticsEvent event = client.package.NewEvent();
    event.Attribute = QString::number(request.TableStatus.TableId);
    event.Phylum = EventUnit().Add(NameOf(request.JoinRequestDirectory)).Add(KindOf(request));
    return event;
}

QString ShapeOf(const TableStatus& table) {
    return GameReports::SettingsUnit(table.MaxRound, table.Help, table.Inc, table.Team);
}

} // namespace

void JoinRequestReports::OnInvitationAccepted(const Client& client, int64_t tableId) {
    AnalyticsEvent event = client.package.NewEvent();
    event.Attribute = QString::number(tableId);
    event.Kingdom = "game_invite";
    event.Phylum = "accept";
    event.Class = "";
    event.Family = EventUnit().Add(event.Family).Add("0");
    Analytics::Track(event);
}

void JoinRequestReports::OnAsked(const Client& client, const JoinVoiceBasicRequestModel& request) {
    AnalyticsEvent event = EventOf(client, request);
    if (request.IsInvitorTableOwner) {
        event.Kingdom = "game_invite";
        event.Phylum = "accept";
        event.Class = KindOf(request);
        event.Family = EventUnit().Add(event.Family).Add("0");
    } else {
        event.Kingdom = "join_request";
        event.Class = event.Family;
        event.Family = ShapeOf(request.TableStatus);
    }
    Analytics::Track(event);
}

// A player whom the owner has invited is let in without a question.
void JoinRequestReports::OnAnswered(const Client& client, const JoinVoiceBasicRequestModel& request, bool isAccepted) {
    if (request.IsInvitorTableOwner)
        return;
    AnalyticsEvent event = EventOf(client, request);
    event.Kingdom = "join_request_response";
    event.Class = isAccepted ? "accept" : "reject";
    event.Family = ShapeOf(request.TableStatus);
    Analytics::Track(event);
}
