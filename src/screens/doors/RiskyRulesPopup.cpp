#include "screens/doors/RiskyRulesPopup.h"

#include "game/foundation/localization/Localization.h"

void RiskyRulesView::Show(const RiskyMode& mode, int32_t commissionRate) {
    _rules = mode.Rules;
    _commission = Localization::Localized("51_info_6", {QString::number(commissionRate)});
    Q_EMIT changed();
}

PanelRow RiskyRulesPopup::Row() {
    return {PanelName::RiskyRulesView,
            QUrl("qrc:/qt/qml/Okey/Doors/RiskyRulesPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) { qobject_cast<RiskyRulesView*>(&panel)->Show(*RiskyMode::Of(GameType::Risky), 5); }};
}

void RiskyRulesPopup::ShowRules() {
    const auto& rooms = (_client.rooms.*_mode.Rooms)();
    view->Show(_mode, rooms.empty() ? 0 : rooms.front().CommissionRate);
}

#include "moc_RiskyRulesPopup.cpp"
