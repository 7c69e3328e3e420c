#include "screens/table/rounds/GameStartPopup.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "screens/table/TableCode.h"

namespace {

constexpr auto longestWait = 30s; // for other players; then the player may leave even a table that otherwise forbids it

} // namespace

void GameStartView::SetGameData(const WaitingTable& table) {
    const GameData& data = table.Data;
    const bool isPaid = data.Bet > 0 && !table.IsWatchAndPlay;
    _stake = isPaid ? Formats::ChipFormat(data.Bet) : "";
    _stage = table.Stage;
    _isWatching = table.IsWatching;
    _settings = data.SettingTexts();
    _commission = table.CommissionRate < 1 || !isPaid
                      ? ""
                      : Localization::Localized("commission_rate", {Formats::DecimalFormat(table.CommissionRate)});
    _code = table.Code == 0 ? "" : TableCode::InPairs(table.Code);
    if (table.Bids) {
        _bids = QList<int>(table.Bids->Choices.begin(), table.Bids->Choices.end());
        SetTickets(table.Bids->Tickets());
    }
    Q_EMIT changed();
}

void GameStartView::SetTickets(int64_t tickets) {
    const auto payable = std::find_if(_bids.rbegin(), _bids.rend(), [&](int bid) { return bid <= tickets; });
    const int count = std::max(1, static_cast<int>(_bids.rend() - payable));
    if (std::exchange(_payableBids, count) != count)
        Q_EMIT changed();
}

void GameStartView::SetChosenBid(int choice) {
    _chosenBid = choice;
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
                view.SetGameData({.Data = {.Bet = 250'000, .IsHelpGame = true, .IsIncrementGame = true, .MaxRound = 11},
                                  .CommissionRate = 5,
                                  .Code = 482'913});
                view.SetStatus("5", Localization::Localized("game_will_start"));
            }};
}

PanelRow GameStartPopup::RowWithBids() {
    return {PanelName::RiskyGameStartView,
            QUrl("qrc:/qt/qml/Okey/Table/rounds/BidStartPanel.qml"),
            {Layer::GamePopup, 0},
            [](PanelView& panel) {
                auto& view = *qobject_cast<GameStartView*>(&panel);
                view.SetGameData({.Data = {.Bet = 2'500, .IsIncrementGame = true, .MaxRound = 1},
                                  .CommissionRate = 5,
                                  .Bids = FirstTurnBids{{0, 5, 10, 25}, [] { return 14; }}});
                view.SetChosenBid(2);
                view.SetStatus("5", Localization::Localized("game_will_start"));
            }};
}

PanelRow GameStartPopup::RowOfTournament() {
    return {PanelName::TournamentGameStartView,
            QUrl("qrc:/qt/qml/Okey/Table/rounds/BidStartPanel.qml"),
            {Layer::GamePopup, 0},
            [](PanelView& panel) {
                auto& view = *qobject_cast<GameStartView*>(&panel);
                view.SetGameData({.Data = {.Bet = 90'000, .IsHelpGame = true, .IsTeamGame = true, .MaxRound = 3},
                                  .Bids = FirstTurnBids{{0, 5, 10, 25}, [] { return 14; }},
                                  .Stage = 3});
                view.SetStatus("15", Localization::Localized("game_will_start"));
            }};
}

void GameStartPopup::OnViewLoaded() {
    _openedAt = FrameClock::Instance().Now();
    _canLeave = !_table.IsWatchAndPlay && _table.Stage == 0;
    _wasFull = _table.IsFull(); // if all players are there already, the countdown began before this popup opened
    view->SetGameData(_table);
    On(&GameStartView::leavePressed, [this] { Leave(); });
    On(&GameStartView::fillPressed, [this] { fillPressed.Raise(); });
    On(&GameStartView::sharePressed, [this] { sharePressed.Raise(); });
    On(&GameStartView::bidChosen, [this](int choice) { Bid(choice); });
    FrameClock::Instance().Each(FrameStep::Update, view->lifetime, [this] { Update(); });
    Update();
}

void GameStartPopup::Update() {
    const bool isFull = _table.IsFull();
    if (isFull && !std::exchange(_wasFull, isFull) && _countdown.Seconds() == 0)
        _countdown = Countdown(_table.StartDuration);
    _wasFull = isFull;
    const int seconds = _countdown.Seconds();
    if (!isFull && !_table.Bids)
        view->SetStatus("", Localization::Localized("waiting_players"));
    else if (seconds > 0)
        view->SetStatus(QString::number(seconds), Localization::Localized("game_will_start"));
    else
        view->SetStatus("", Localization::Localized(_table.StartText));
    _canLeave |= !isFull && FrameClock::Instance().Now() - _openedAt >= longestWait;
    view->SetCanLeave(_canLeave);
    if (_table.Bids)
        view->SetTickets(_table.Bids->Tickets());
}

bool GameStartPopup::OnBack() {
    if (_canLeave)
        Leave();
    return true;
}

// The player can choose once, unless the server refuses the bid. "No bid" is a choice, too.
Task<void> GameStartPopup::Bid(int choice) {
    const int32_t tickets = _table.Bids->Choices.at(static_cast<size_t>(choice));
    view->SetChosenBid(choice);
    const bool isPlaced = co_await _table.Bids->Place(tickets);
    if (!isPlaced && view)
        view->SetChosenBid(-1);
}

Task<void> GameStartPopup::Leave() {
    if (_table.IsWatchAndPlay) {
        if (std::exchange(_isAskingToLeave, true))
            co_return;
        const Undo asked([this] { _isAskingToLeave = false; });
        const QString leave = Localization::Localized("ui_popup_leave_table");
        const Answer answer = co_await Ask({leave, Localization::Localized("watch_and_play_leave_game_info"),
                                            Localization::Localized("ui_popup_stay"), leave});
        if (answer != Answer::Other)
            co_return;
    }
    leavePressed.Raise();
}

#include "moc_GameStartPopup.cpp"
