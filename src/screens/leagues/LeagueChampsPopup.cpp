#include "screens/leagues/LeagueChampsPopup.h"

#include "game/player/CurrentUser.h"
#include "screens/doors/ProfileVisit.h"

namespace {

constexpr size_t podium = 3;

} // namespace

void LeagueChampsView::Show(std::vector<LeagueRankingRow> champions) {
    const auto end = champions.begin() + static_cast<std::ptrdiff_t>(std::min(podium, champions.size()));
    _first.Set({champions.begin(), end});
    _others.Set({end, champions.end()});
    _ownPlace = LeagueRows::PlaceOfOwn(_others.Rows());
    Q_EMIT changed();
}

PanelRow LeagueChampsPopup::Row() {
    return {PanelName::LeagueChampsPopupView,
            QUrl("qrc:/qt/qml/Okey/Leagues/LeagueChampsPanel.qml"),
            {Layer::UI, 9},
            [](PanelView& panel) {
                qobject_cast<LeagueChampsView*>(&panel)->Show(
                    LeagueRows::Players(LeagueRows::Sample().Champions, "-17"));
            }};
}

void LeagueChampsPopup::OnViewLoaded() {
    view->Show(LeagueRows::Players(_champions, _client.user.UserId));
    On(&LeagueChampsView::playerPressed,
       [this](const QString& id) { Open(ProfileVisit{.UserId = id, .Options = {.DisableAddFriend = true}}); });
}

#include "moc_LeagueChampsPopup.cpp"
