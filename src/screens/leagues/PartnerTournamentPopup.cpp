#include "screens/leagues/PartnerTournamentPopup.h"

#include "engine/popups/WebPage.h"
#include "game/events/HuaweiTournamentService.h"
#include "game/foundation/Logger.h"
#include "game/player/analytics/Analytics.h"

void PartnerTournamentPopup::OnViewLoaded() {
    const auto& model = _client.partnerTournament.Model();
    if (!model) // the service has cancelled the tournament meanwhile
        return Close();
    view->Configure(*model);
    Track("view");
    On(&PartnerTournamentView::linkPressed, [this] { OpenPage(); });
    On(&PartnerTournamentView::actionPressed, [this] { Act(); });
}

void PartnerTournamentPopup::Track(const char* deed) const {
    const auto& model = _client.partnerTournament.Model();
    Analytics::Track({.Counter = "huawei_event",
                      .Kingdom = deed,
                      .Phylum = model ? NameOf(model->popup_type) : QString(),
                      .Genus = Analytics::GetUserInfo()});
}

void PartnerTournamentPopup::OpenPage() {
    const auto& model = _client.partnerTournament.Model();
    if (!model || model->redirect_url.isEmpty())
        return;
    WebPage::Open(model->redirect_url);
    Track("click");
}

void PartnerTournamentPopup::Act() {
    const auto& model = _client.partnerTournament.Model();
    const HuaweiPopupType type = model ? model->popup_type : HuaweiPopupType::Unknown;
    switch (type) {
    case HuaweiPopupType::Player:
    case HuaweiPopupType::Spectator:
    case HuaweiPopupType::AppGalleryGift:
        return OpenPage();
    case HuaweiPopupType::Announcement:
        _isLeagueWanted = true;
        return Close();
    default:
        Logger::Error("[HuaweiTournamentPopupController]::OnActionButtonPressed view implementation error. "
                      + NameOf(type));
        Close();
    }
}
