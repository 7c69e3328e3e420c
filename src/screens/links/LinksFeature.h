#pragma once

#include "engine/panels/Panels.h"
#include "screens/doors/Campaigns.h"
#include "screens/links/DeepLinker.h"
#include "screens/links/PushNotifications.h"
#include "screens/links/Reminders.h"

// Brings the player back into the game, and to the right place in it.
class LinksFeature : public Single<LinksFeature> {
public:
    explicit LinksFeature(Client& client) : _linker(client), _pushes(client), _reminders(client) {
        Campaigns::Instance().isHeldBack = [] { return DeepLinker::Find() && DeepLinker::Instance().LeadsAway(); };
    }

    static std::vector<PanelRow> Panels() { return {}; }

    void OnLocaleChanged() {
        _pushes.SetLanguage();
        _reminders.PlanAnew();
    }

private:
    DeepLinker _linker;
    PushNotifications _pushes;
    Reminders _reminders;
};
