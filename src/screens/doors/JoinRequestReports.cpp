#include "screens/doors/JoinRequestReports.h"

#include "game/lobby/GameReports.h"
#include "game/player/analytics/Analytics.h"

namespace {

constexpr auto package = "passive:0"; // nobody owns one yet

AnalyticsEvent EventOf(const CurrentUser& user, const JoinVoiceBasicRequestModel& request) {
    const TableStatus& table = request.TableStatus;
    return {
        .Counter = "social_package",
        .Value = user.IsFacebookUser(),
        .Attribute = QString::number(table.TableId),
        .Phylum =
            EventUnit().Add(NameOf(request.JoinRequestDirectory)).Add(request.IsSocialTable ? "encrypted" : "voiced"),
        .Family = GameReports::SettingsUnit(table.MaxRound, table.Help, table.Inc, table.Team),
        .Genus = Analytics::GetUserInfo()};
}

} // namespace

void JoinRequestReports::OnAsked(const CurrentUser& user, const JoinVoiceBasicRequestModel& request) {
    AnalyticsEvent event = EventOf(user, request);
    event.Kingdom = "join_request";
    event.Class = package;
    if (request.IsInvitorTableOwner) {
        event.Kingdom = "game_invite";
        event.Phylum = "accept";
        event.Class = request.IsSocialTable ? "encrypted" : "voiced";
        event.Family = package;
    }
    Analytics::Track(event);
}

// Whoever was invited by the owner himself is let in without a question.
void JoinRequestReports::OnAnswered(const CurrentUser& user, const JoinVoiceBasicRequestModel& request,
                                    bool isAccepted) {
    if (request.IsInvitorTableOwner)
        return;
    AnalyticsEvent event = EventOf(user, request);
    event.Kingdom = "join_request_response";
    event.Class = isAccepted ? "accept" : "reject";
    Analytics::Track(event);
}
