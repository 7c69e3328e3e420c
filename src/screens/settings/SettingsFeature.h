#pragma once

#include "engine/navigation/Navigation.h"
#include "screens/doors/Campaigns.h"
#include "screens/doors/FaqVisit.h"
#include "screens/doors/SettingsVisit.h"
#include "screens/settings/FaqController.h"
#include "screens/settings/FeedbackPopup.h"
#include "screens/settings/SettingsController.h"
#include "screens/settings/StoreRatingPopup.h"

// The player's settings, and help for the player.
class SettingsFeature {
public:
    explicit SettingsFeature(Client& client) : _settings(client), _letter(client), _rating(client) {
        using enum CampaignShowLocation;
        Campaigns::Instance().Add(
            {.Id = 1013,
             .Priority = 1,
             .IsAlwaysShown = true,
             .Locations = {MainAfterGame, LobbyAfterGame},
             .MayOpen = [this] { return _rating.ShouldAsk(); },
             .Show = [this] { return Campaigns::Instance().Present(Make<StoreRatingPopup>(_rating)); }});
        Visits::Answer<SettingsVisit>(
            [this, &client](const SettingsVisit&) { return Make<SettingsController>(client, _settings); });
        Visits::Answer<FeedbackVisit>(
            [this, &client](const FeedbackVisit& visit) { return Make<FeedbackPopup>(client, _letter, visit); });
        Visits::Answer<FaqVisit>([](const FaqVisit&) { return Make<FaqController>(); });
        Navigation::Instance().openFeedbackPopup = [] {
            if (!Navigation::Instance().Shows(PanelName::FeedbackPopupPanel)) // else the letter is under way already
                Visits::Open(FeedbackVisit{.ShowsTable = false});
        };
    }

    static std::vector<PanelRow> Panels() {
        return {SettingsController::Row(), FeedbackPopup::Row(), FaqController::Row(), StoreRatingPopup::Row()};
    }

private:
    PlayerSettings _settings;
    SupportLetter _letter;
    StoreRating _rating;
};
