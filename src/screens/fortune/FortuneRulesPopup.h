#pragma once

#include "engine/navigation/Controller.h"

// What the cups hold, and when one may leave with it.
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
