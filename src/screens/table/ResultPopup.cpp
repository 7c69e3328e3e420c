#include "screens/table/ResultPopup.h"

#include "engine/kit/Portraits.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

void ResultView::Show(const GameResultData& result, const QString& userId) {
    std::vector<ResultRow> rows;
    bool hasWon = false;
    for (const GameResultData::Row& row : result.SortedPlayers()) {
        rows.push_back({row.Name, Portraits::NameOf(row.UserId), row.Score,
                        row.WonChips > 0 ? '+' + Formats::ChipFormat(row.WonChips) : "", row.IsWinner,
                        row.UserId == userId});
        hasWon |= row.IsWinner && row.UserId == userId;
    }
    _rows.Set(std::move(rows));
    _title = Localization::Localized(result.IsDrawGame() ? "ui_result_draw"
                                     : hasWon            ? "ui_result_winner"
                                                         : "ui_result_title");
    Q_EMIT changed();
}

PanelRow ResultPopup::Row() {
    return {PanelName::GameResultPopupPanel,
            QUrl("qrc:/qt/qml/Okey/Screens/Table/ResultPanel.qml"),
            {Layer::GamePopup, 0},
            [](PanelView& view) {
                const GameResultResponse result{{},
                                                10,
                                                {{"-1", "Zeynep", 86'200, 0, 18, false, 0, 40, 86},
                                                 {"-2", "Kemal", 42'750, 0, 9, false, 0, 40, 202},
                                                 {"-3", "Elif", 310'500, 0, 27, false, 0, 40, 131},
                                                 {"7", "Mert", 128'450, 0, 24, true, 20'000, 120, -101}}};
                qobject_cast<ResultView*>(&view)->Show({result, false}, "7");
            }};
}

void ResultPopup::OnViewLoaded() {
    view->Show(_result, _userId);
    view->stayPressed.Subscribe(lifetime, [this] { Close(); });
    view->leavePressed.Subscribe(lifetime, [this] {
        leavePressed.Raise();
        Close();
    });
}

#include "moc_ResultPopup.cpp"
