#pragma once

#include "engine/navigation/Controller.h"

// The rules: what the cups hold, and when the player may leave with the rewards.
class FortuneRulesPopup : public Popup<PanelView> {
public:
    PanelName Panel() const override { return PanelName::FortuneTellerRulesView; }
    static PanelRow Row() {
        return {PanelName::FortuneTellerRulesView,
                QUrl("qrc:/qt/qml/Okey/Fortune/FortuneRulesPanel.qml"),
                {Layer::UI, 5},
                [](PanelView&) {}};
    }

private:
    void OnViewLoaded() override {}
};
