#include "screens/vip/VipFaqController.h"

#include "game/foundation/BuildInfo.h"
#include "game/player/analytics/Analytics.h"

PanelRow VipFaqController::Row() {
    return {PanelName::VipFaqView, QUrl("qrc:/qt/qml/Okey/Vip/VipFaqPanel.qml"), {Layer::UI, 8}, [](PanelView& panel) {
                qobject_cast<VipFaqView*>(&panel)->Show(VipGrades::Sample());
            }};
}

void VipFaqController::OnViewLoaded() {
    view->Show(_model);
    Analytics::Track({.Counter = "vip",
                      .Attribute = BuildInfo::Version(),
                      .Kingdom = "sss_seen",
                      .Phylum = _model.User ? _model.User->level : "",
                      .Genus = Analytics::GetUserInfo()});
}

#include "moc_VipFaqController.cpp"
