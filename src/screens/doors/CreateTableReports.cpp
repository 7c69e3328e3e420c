#include "screens/doors/CreateTableReports.h"

#include "game/lobby/GameReports.h"
#include "game/player/analytics/Analytics.h"

AnalyticsEvent CreateTableReports::PackageEvent(CreateTablePopupType type) const {
    AnalyticsEvent event = _newEvent();
    event.Class = EventUnit().Add(event.Class).Add(type == CreateTablePopupType::Social ? "encrypted" : "voiced");
    return event;
}

void CreateTableReports::OnCreatePressed(const Room& room, const CreateTableRequestModel& model,
                                         bool isFromMenu) const {
    const bool isBasic = model.Type == CreateTablePopupType::Basic;
    Analytics::Track({.Counter = "create_table",
                      .Kingdom = !isBasic     ? "social_package"
                                 : isFromMenu ? "lobby"
                                              : "room",
                      .Phylum = "click",
                      .Class = EventUnit().Add(room.RoomId).Add(model.Bet),
                      .Family = GameReports::SettingsUnit(model.MaxRound, model.Help, model.Inc, model.Team),
                      .Genus = Analytics::GetUserInfo()});
    if (isBasic)
        return;
    AnalyticsEvent event = PackageEvent(model.Type);
    event.Kingdom = "click";
    event.Phylum = "create_table";
    Analytics::Track(event);
}

// Reports of a table among friends have two attributes, and never its password.
void CreateTableReports::OnCreated(CreateTablePopupType type, int64_t tableId) const {
    if (type == CreateTablePopupType::Basic)
        return;
    AnalyticsEvent event = PackageEvent(type);
    event.Kingdom = "create_table";
    event.Phylum = "success";
    event.Attribute = (type == CreateTablePopupType::Social ? ":" : "") + QString::number(tableId);
    Analytics::Track(event);
}

void CreateTableReports::OnRefused(CreateSocialTableRejectReason reason) const {
    AnalyticsEvent event = PackageEvent(CreateTablePopupType::Social);
    event.Kingdom = "create_table";
    event.Phylum =
        reason == CreateSocialTableRejectReason::NOT_HAVE_FEATURE ? "fail_no_package" : "fail_unknown_reason";
    event.Attribute = ":";
    Analytics::Track(event);
}

void CreateTableReports::OnTurnedAway(RejectReason reason) const {
    const char* const result = reason == RejectReason::SocialPackageNotAvailable ? "fail_no_package"
                               : reason == RejectReason::NotEnoughChips          ? "fail_not_enough_chips"
                                                                                 : "fail_unknown_reason";
    AnalyticsEvent event = PackageEvent(CreateTablePopupType::Social);
    event.Kingdom = "create_table";
    event.Phylum = result;
    Analytics::Track(event);
    event.Kingdom = "pop_up";
    event.Phylum = "see";
    event.Class = "create_social_table";
    event.Family = result;
    Analytics::Track(event);
}
