#include "screens/tournament/TournamentRulesPopup.h"

#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"
#include "game/lobby/TournamentManager.h"
#include "game/messages/TurnMessages.h"
#include "game/player/CurrentUser.h"

namespace {

QString RuleOf(const char* text, int32_t stages, int32_t losses) {
    return Localization::Localized(text, {QString::number(stages), QString::number(losses)});
}

} // namespace

void TournamentRulesView::SetStages(const QStringList& rooms) {
    _rooms = rooms;
    Q_EMIT changed();
}

PanelRow TournamentRulesPopup::Row() {
    return {PanelName::TournamentRulesView,
            QUrl("qrc:/qt/qml/Okey/Tournament/TournamentRulesPanel.qml"),
            {Layer::UI, 6},
            [](PanelView& panel) {
                qobject_cast<TournamentRulesView*>(&panel)->SetStages(
                    {RuleOf("tournament_rules_0", 12, 3), RuleOf("tournament_rules_1", 7, 2)});
            }};
}

void TournamentRulesPopup::OnViewLoaded() {
    _client.game.On<ThrowTileResponse>(view->lifetime, [this](const ThrowTileResponse& thrown) {
        if (thrown.NextPlayerId == _client.user.UserId)
            InfoBar::Instance().TriggerMessage(Localization::Localized("your_turn_alert"));
    });
    ShowStages();
}

// Rooms that the server does not list are left out.
void TournamentRulesPopup::ShowStages() {
    QStringList rules;
    for (const auto& [type, text] : {std::pair(TournamentRoomType::Experienced, "tournament_rules_0"),
                                     std::pair(TournamentRoomType::Amateur, "tournament_rules_1")}) {
        const auto rooms = _client.tournaments.RoomsOf(_selection);
        const auto room = std::ranges::find(rooms, type, [](const auto& each) { return each->RoomType(); });
        if (room != rooms.end())
            rules += RuleOf(text, (*room)->StageCount(), (*room)->Room().MaxLossCount);
    }
    view->SetStages(rules);
}

#include "moc_TournamentRulesPopup.cpp"
