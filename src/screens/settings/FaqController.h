#pragma once

#include "engine/navigation/Controller.h"

// The rules of the game and frequent questions, page by page.
class FaqController : public Popup<PanelView> {
public:
    PanelName Panel() const override { return PanelName::FaqPanel; }
    static PanelRow Row() {
        return {PanelName::FaqPanel, QUrl("qrc:/qt/qml/Okey/Settings/FaqPanel.qml"), {Layer::UI, 5}, [](PanelView&) {}};
    }

private:
    void OnViewLoaded() override {}
};
