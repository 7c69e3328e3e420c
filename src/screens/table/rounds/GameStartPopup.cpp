#include "screens/table/rounds/GameStartPopup.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

constexpr auto watchAndPlayWait = 30s; // before one may leave a table that is not full

} // namespace

void GameStartView::SetGameData(const WaitingTable& table) {
    const GameData& data = table.Data;
    _stake = data.Bet > 0 ? Formats::ChipFormat(data.Bet) : "";
    _settings = data.SettingTexts();
    const int32_t rate = table.CurrentRoom ? table.CurrentRoom->CommissionRate : 0;
    _commission = rate < 1 ? "" : Localization::Localized("commission_rate", {Formats::DecimalFormat(rate)});
    Q_EMIT changed();
}

void GameStartView::SetStatus(const QString& seconds, const QString& status) {
    const auto before = std::pair(std::exchange(_seconds, seconds), std::exchange(_status, status));
    if (before != std::pair(seconds, status))
        Q_EMIT changed();
}

void GameStartView::SetCanLeave(bool canLeave) {
    if (std::exchange(_canLeave, canLeave) != canLeave)
        Q_EMIT changed();
}

PanelRow GameStartPopup::Row() {
    return {PanelName::GameStartPopupPanel,
            QUrl("qrc:/qt/qml/Okey/Table/rounds/StartPanel.qml"),
            {Layer::GamePopup, 0},
            [](PanelView& panel) {
                auto& view = *qobject_cast<GameStartView*>(&panel);
                static Room room;
                room.CommissionRate = 5;
                view.SetGameData(
                    {{.Bet = 250'000, .IsHelpGame = true, .IsIncrementGame = true, .MaxRound = 11}, &room});
                view.SetStatus("5", Localization::Localized("game_will_start"));
            }};
}

void GameStartPopup::OnViewLoaded() {
    _openedAt = FrameClock::Instance().Now();
    _canLeave = !_table.IsWatchAndPlay();
    _wasFull = _table.IsFull(); // a slow device may show it when its time is over
    view->SetGameData(_table);
    On(&GameStartView::leavePressed, [this] { Leave(); });
    On(&GameStartView::fillPressed, [this] { fillPressed.Raise(); });
    FrameClock::Instance().Each(FrameStep::Update, view->lifetime, [this] { Update(); });
    Update();
}

void GameStartPopup::Update() {
    const bool isFull = _table.IsFull();
    if (isFull && !std::exchange(_wasFull, isFull) && _countdown.Seconds() == 0)
        _countdown = Countdown(_table.StartDuration);
    _wasFull = isFull;
    const int seconds = _countdown.Seconds();
    if (!isFull)
        view->SetStatus("", Localization::Localized("waiting_players"));
    else if (seconds > 0)
        view->SetStatus(QString::number(seconds), Localization::Localized("game_will_start"));
    else
        view->SetStatus("", Localization::Localized("game_starting"));
    _canLeave |= !isFull && FrameClock::Instance().Now() - _openedAt >= watchAndPlayWait;
    view->SetCanLeave(_canLeave);
}

bool GameStartPopup::OnBack() {
    if (_canLeave)
        Leave();
    return true;
}

Task<void> GameStartPopup::Leave() {
    if (_table.IsWatchAndPlay()) {
        if (std::exchange(_isAskingToLeave, true))
            co_return;
        const Undo asked([this] { _isAskingToLeave = false; });
        const Answer answer = co_await Ask(
            {Localization::Localized("ui_table_leave"), Localization::Localized("watch_and_play_leave_game_info"),
             Localization::Localized("ui_popup_stay"), Localization::Localized("ui_table_leave")});
        if (answer != Answer::Other)
            co_return;
    }
    leavePressed.Raise();
}

#include "moc_GameStartPopup.cpp"
