#include "screens/lobby/TableFilterPopup.h"

#include "game/connection/GameService.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomTexts.h"

namespace {

constexpr std::array choices{&TableFilterOption::Team, &TableFilterOption::Inc, &TableFilterOption::Help,
                             &TableFilterOption::VoiceChat};

Room SampleRoom() {
    Room room;
    room.RoomId = 5;
    room.MinCost = 1'000;
    room.MaxCost = 25'000;
    room.BetSplit = {5'000, 10'000};
    room.MaxRound = 11;
    room.IsDynamicRound = true;
    room.Users = 1'248;
    return room;
}

} // namespace

void TableFilterView::Show(const TableList& list) {
    const Room& room = list.GetRoom();
    _room = RoomTexts::Of(room);
    _rounds = (room.IsDynamicRound ? "1-" : "") + Formats::RoundFormat(room.MaxRound);
    const auto bets = list.Filter.GetBetOptionsText();
    _bets = QStringList(bets.begin(), bets.end());
    _bet = list.Filter.BetOptionIndex;
    constexpr std::array yes{"team_game", "incremental_game", "help_game", "ui_table_voice"};
    constexpr std::array no{"solo_game", "non_incremental_game", "no_help_game", "ui_table_no_voice"};
    _options.clear();
    for (size_t i = 0; i < choices.size(); ++i) {
        const TableFilterOption::Choice& choice = list.Filter.*choices[i];
        const bool isVoice = i == choices.size() - 1;
        _options += QVariantMap{
            {"titles", QStringList{Localization::Localized(yes[i]), Localization::Localized("ui_filter_any"),
                                   Localization::Localized(no[i])}},
            {"current", static_cast<int>(choice.Value)},
            {"canChange", choice.Enabled},
            {"isShown", !isVoice || choice.Enabled}};
    }
    Q_EMIT changed();
}

PanelRow TableFilterPopup::Row() {
    return {PanelName::TableFilterView,
            QUrl("qrc:/qt/qml/Okey/Lobby/TableFilterPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) { qobject_cast<TableFilterView*>(&panel)->Show(TableList(SampleRoom())); }};
}

void TableFilterPopup::OnViewLoaded() {
    view->Show(_list);
    On(&TableFilterView::betChosen, [this](int index) { _list.Filter.BetOptionIndex = index; });
    On(&TableFilterView::optionChosen, [this](int option, int choice) { Choose(option, choice); });
    On(&TableFilterView::applyPressed, [this] {
        _client.game.Send(_list.Filter.ToRequest());
        Close();
    });
}

void TableFilterPopup::Choose(int option, int choice) {
    TableFilterOption::Choice& changed = _list.Filter.*choices.at(static_cast<size_t>(option));
    if (changed.Enabled)
        changed.Value = static_cast<FilterChoice>(choice);
}

#include "moc_TableFilterPopup.cpp"
