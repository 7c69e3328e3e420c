#pragma once

#include "engine/navigation/Navigation.h"
#include "screens/doors/FaqVisit.h"
#include "screens/doors/SettingsVisit.h"
#include "screens/settings/FaqController.h"
#include "screens/settings/FeedbackPopup.h"
#include "screens/settings/SettingsController.h"

// What the player sets up, and where he finds help.
class SettingsFeature {
public:
    explicit SettingsFeature(Client& client) : _settings(client), _letter(client) {
        Visits::Answer<SettingsVisit>(
            [this, &client](const SettingsVisit&) { return Make<SettingsController>(client, _settings); });
        Visits::Answer<FeedbackVisit>(
            [this, &client](const FeedbackVisit& visit) { return Make<FeedbackPopup>(client, _letter, visit); });
        Visits::Answer<FaqVisit>([](const FaqVisit&) { return Make<FaqController>(); });
        Navigation::Instance().openFeedbackPopup = [] { Visits::Open(FeedbackVisit{.ShowsTable = false}); };
    }

    static std::vector<PanelRow> Panels() {
        return {SettingsController::Row(), FeedbackPopup::Row(), FaqController::Row()};
    }

private:
    PlayerSettings _settings;
    SupportLetter _letter;
};
