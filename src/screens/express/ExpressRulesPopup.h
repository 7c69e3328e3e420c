#pragma once

#include "engine/navigation/Controller.h"

// The rules of the train.
class ExpressRulesPopup : public Popup<PanelView> {
public:
    PanelName Panel() const override { return PanelName::ExpressEventRulesView; }
    static PanelRow Row() {
        return {PanelName::ExpressEventRulesView,
                QUrl("qrc:/qt/qml/Okey/Express/ExpressRulesPanel.qml"),
                {Layer::UI, 5},
                [](PanelView&) {}};
    }

private:
    void OnViewLoaded() override {}
};
