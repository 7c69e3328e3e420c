#include "debug/console/PanelWalk.h"

#include "game/foundation/localization/Localization.h"
#include "sdk/core/Retire.h"

#include <span>

namespace {

constexpr std::array languages{"en", "tr", "ar", "nl", "de", "fr"};

// Some stand for panels that share that of their kind here.
std::span<const PanelName> WayOfTheWalk() {
    using enum PanelName;
    static constexpr PanelName way[]{VipFaqView,
                                     VipCenterView,
                                     LoginPanel,
                                     MainPanel,
                                     BanPopupView,
                                     FriendRequestIncoming,
                                     TournamentRulesView,
                                     TournamentRewardsView,
                                     TournamentRoomSelectionView,
                                     TournamentLobbyView,
                                     RiskyLobbyView,
                                     NotificationConsentPopup,
                                     InviteByLinkPopupView,
                                     FriendsInviteView,
                                     ForceUpdatePopupView,
                                     LinkIdentityWarningPopup,
                                     LinkIdentitySelectAccountPopup,
                                     AgeVerificationPopup,
                                     InboxConversationView,
                                     SocialRoomEnterPasswordPopupView,
                                     SocialGameResultPopupPanel,
                                     LeagueChampsPopupView,
                                     LeagueRewardsPopupView,
                                     Vorid51RulesView,
                                     Vorid51BasicPopup,
                                     LeagueVorid51View,
                                     LeaguesVorid51SectionView,
                                     Vorid51RankingsSectionView,
                                     Vorid51RulesSectionView,
                                     LeagueVorid51ChampsPopupView,
                                     LeagueVorid51RewardsPopupView,
                                     LeagueWorldChampsView,
                                     LeaguesWorldChampsSectionView,
                                     WorldChampsRankingsSectionView,
                                     WorldChampsRulesSectionView,
                                     VipFaqView,
                                     LeagueRudov101View,
                                     LeaguesRudov101SectionView,
                                     Rudov101RankingsSectionView,
                                     Rudov101RulesSectionView,
                                     LeagueRudov101ChampsPopupView,
                                     LeagueRudov101RewardsPopupView,
                                     ExpressEventRulesView,
                                     LeagueExpressEventView,
                                     LeagueExpressEventSectionView,
                                     LeagueExpressEventRankingsSectionView,
                                     LeagueExpressEventRulesSectionView,
                                     LeagueExpressEventChampsPopupView,
                                     LeagueExpressEventRewardsPopupView,
                                     ExpressEventTutorialPopupView,
                                     ExpressEventView,
                                     ExpressEventTransitionPanel,
                                     FortuneTellerView,
                                     FortuneTellerRulesView,
                                     FortuneTellerTutorialPopupView,
                                     FortuneTellerSpinWheelView,
                                     DailyBonusView,
                                     SpinWheelTutorialPopupView,
                                     LeagueRewardsPopupView,
                                     ExpressEventView,
                                     WatchAndEarnView,
                                     NotificationConsentPopup,
                                     StoreRatingPopup,
                                     TapjoyPromoCampaignView,
                                     AutoCampaignView,
                                     YouChosen,
                                     SundayOffer,
                                     ChipOfferView,
                                     SubCampaignView,
                                     DailyBonusOfferView,
                                     WatchAndWinOfferView,
                                     TicketOfferCampaign,
                                     AdFreeCampaignView};
    return way;
}

// Those without texts are shown in English.
QString ShownFor(int language) {
    const Languages wanted = LanguagesExtension::FromLanguageCode(languages.at(static_cast<size_t>(language)));
    const auto& available = LanguagesExtension::AvailableLanguages;
    const bool hasTexts = std::ranges::find(available, wanted) != available.end();
    return hasTexts ? LanguagesExtension::GetLanguageCode(wanted) : "en";
}

QString Present() { return LanguagesExtension::GetLanguageCode(Localization::CurrentLanguage()); }

// Wraps at both ends.
int Next(int place, int way, size_t size) {
    const int end = static_cast<int>(size);
    return (place + way + end) % end;
}

} // namespace

PanelWalk::PanelWalk(Panels& panels, Texts& texts) : _panels(panels), _texts(texts) {
    for (const PanelName name : WayOfTheWalk()) {
        const auto row = std::ranges::find(panels.Rows(), name, &PanelRow::name);
        if (row != panels.Rows().end())
            _rows.push_back(*row);
    }
    FollowLanguage();
    _texts.switched.Subscribe(lifetime, [this] {
        FollowLanguage();
        if (_view)
            Step(0);
    });
}

void PanelWalk::Step(int way) {
    const int place = Next(_place, way, _rows.size());
    Close();
    _view = _panels.Create(_rows.at(static_cast<size_t>(place)).name);
    _place = place;
    if (!_view)
        return;
    if (Name() == "StoreRatingPopup")
        _view->On(&PanelView::closePressed, [this] { Step(1); });
    _view->Show();
    _rows.at(static_cast<size_t>(place)).showSample(*_view);
}

QString PanelWalk::Language() const {
    const QString present = Present();
    const char* const chosen = languages.at(static_cast<size_t>(_language));
    return present == chosen ? present : QString("%1 (%2)").arg(chosen, present);
}

// What the player has chosen stays stored.
void PanelWalk::StepLanguage(int way) {
    _language = Next(_language, way, languages.size());
    _texts.Switch(ShownFor(_language));
}

// The player may have chosen another one, too.
void PanelWalk::FollowLanguage() {
    const QString present = Present();
    if (present == ShownFor(_language))
        return;
    const auto spoken = std::ranges::find_if(languages, [&](const char* each) { return present == each; });
    _language = spoken == languages.end() ? 0 : static_cast<int>(spoken - languages.begin());
}

void PanelWalk::Close() {
    if (_view)
        Retire(std::exchange(_view, nullptr));
    _place = 0;
}
