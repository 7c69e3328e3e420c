#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/doors/VipCenterVisit.h"
#include "screens/vip/VipCenterView.h"

class VipCenterController : public Popup<VipCenterView> {
public:
    VipCenterController(Client& client, VipCenterVisit visit) : _client(client), _visit(std::move(visit)) {}

    PanelName Panel() const override { return PanelName::VipCenterView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { view->Show(_model); }
    Task<void> ShowGrades();

    Client& _client;
    VipCenterVisit _visit;
    VipModel _model;
};
