#include "screens/doors/CreateTableReports.h"

#include "game/lobby/GameReports.h"
#include "game/player/analytics/Analytics.h"

// Whoever wants to talk at a table needs a package. Nobody owns one yet.
AnalyticsEvent CreateTableReports::PackageEvent(CreateTablePopupType type) const {
    const bool isAmongFriends = type == CreateTablePopupType::Social;
    return {.Counter = "social_package",
            .Value = _user.IsFacebookUser(),
            .Class = EventUnit().Add(std::nullopt).Add(isAmongFriends ? "encrypted" : "voiced"),
            .Family = "passive:0",
            .Genus = Analytics::GetUserInfo()};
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

// A table among friends has two attributes, and its password stays out of the reports.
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
