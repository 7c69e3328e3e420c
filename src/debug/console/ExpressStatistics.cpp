#include "debug/console/ExpressStatistics.h"

#include "debug/console/TestersPanel.h"
#include "game/foundation/util/Formats.h"
#include "sdk/core/Retire.h"

#include <set>

namespace {

constexpr size_t mostOfEach = 50;
constexpr auto refreshTime = 250ms;

int64_t GainOf(const ExpressPlayerModel& player) { return player.EarnedChips - player.BetAmount; }

QString Chips(int64_t amount) { return Formats::ChipFormat(amount); }

} // namespace

int64_t ExpressTotals::Bet() const {
    int64_t sum = 0;
    for (const auto& [id, player] : Players)
        sum += player.BetAmount;
    return sum;
}

int64_t ExpressTotals::Won() const {
    int64_t sum = 0;
    for (const auto& [id, player] : Players)
        sum += player.EarnedChips;
    return sum;
}

double ExpressTotals::SystemWinRatio() const {
    return static_cast<double>(Bet() - Won()) / static_cast<double>(std::max<int64_t>(1, Bet())) * 100;
}

std::vector<ExpressPlayerModel> ExpressTotals::BestAndWorst() const {
    std::vector<ExpressPlayerModel> order;
    for (const auto& [id, player] : Players)
        order.push_back(player);
    std::ranges::sort(order, std::ranges::greater(), GainOf);
    if (order.size() > 2 * mostOfEach)
        order.erase(order.begin() + mostOfEach, order.end() - mostOfEach);
    return order;
}

PanelRow ExpressStatisticsView::Row() {
    return {TestersPanel::ExpressStatistics,
            QUrl("qrc:/qt/qml/Okey/Debug/console/ExpressStatisticsPanel.qml"),
            {Layer::Transition, 105},
            [](PanelView& panel) {
                ExpressTotals totals{.MaxMultiplierAllTime = 14.25F};
                for (int i = 0; i < 12; ++i)
                    totals.Players[QString::number(i)] = {
                        QString::number(i),      "Abdurrahman Çelikoğlu", 5'000 * (i + 1), 2, true,
                        i == 6 ? 35'000 : 40'000};
                qobject_cast<ExpressStatisticsView*>(&panel)->Show(totals, totals.BestAndWorst());
            }};
}

void ExpressStatisticsView::Show(const ExpressTotals& totals, const std::vector<ExpressPlayerModel>& present) {
    const auto spectators = std::ranges::count(present, 0, &ExpressPlayerModel::BetAmount);
    const auto betters = static_cast<std::ptrdiff_t>(present.size()) - spectators;
    _totals = QStringList{"Total Bet Chips: " + Chips(totals.Bet()),
                          "Total Win Chips: " + Chips(totals.Won()),
                          "Total Lost Chips: " + Chips(totals.Bet() - totals.Won()),
                          "Total System Win Ratio: " + QString::number(totals.SystemWinRatio(), 'f', 1) + '%',
                          "Total Players Count: " + QString::number(present.size()),
                          "Current Spectators Count: " + QString::number(spectators),
                          "Current Betters Count: " + QString::number(betters),
                          "Max Multiplier All Time: " + QString::number(totals.MaxMultiplierAllTime)}
                  .join('\n');
    std::vector<ExpressSums> rows;
    for (const ExpressPlayerModel& player : totals.BestAndWorst()) {
        const int64_t gain = GainOf(player);
        rows.push_back({"Name: " + player.Name,
                        "Bet Amount: " + Chips(player.BetAmount) + "\nEarned Chips: " + Chips(player.EarnedChips)
                            + "\nDiff Chips: " + Chips(gain),
                        (gain > 0) - (gain < 0)});
    }
    _players.Set(std::move(rows));
    Q_EMIT changed();
}

void ExpressStatisticsView::Clear() {
    _totals.clear();
    _players.Set({});
    Q_EMIT changed();
}

ExpressStatistics::ExpressStatistics(Client& client, Panels& panels) : _service(client.express), _panels(panels) {
    client.game.On<ExpressEventJoinRoomResponse>(lifetime, [this](const ExpressEventJoinRoomResponse& joined) {
        if (joined.Success())
            Begin();
    });
    client.game.On<ExpressEventLeaveRoomResponse>(lifetime, [this](const ExpressEventLeaveRoomResponse& left) {
        if (left.Success())
            End();
    });
    client.game.OnLost.Subscribe(lifetime, [this] { End(); });
    _service.OnReturned.Subscribe(lifetime, [this] { Begin(); }); // only now the other passengers are known
}

void ExpressStatistics::Begin() {
    _totals = {};
    for (const ExpressPlayerModel& player : _service.Room().Betters)
        _totals.Players[player.UserId] = player;
    _stay = std::make_unique<Lifetime>();
    _service.OnUserBet.Subscribe(*_stay, [this](const ExpressPlayerModel& player, int64_t amount) {
        const auto [known, isNew] = _totals.Players.try_emplace(player.UserId, player);
        if (!isNew)
            known->second.BetAmount += amount;
    });
    _service.OnUserJumpOffTheTrain.Subscribe(*_stay, [this](const ExpressPlayerModel& player) {
        const auto [known, isNew] = _totals.Players.try_emplace(player.UserId, player);
        if (!isNew)
            known->second.EarnedChips += player.EarnedChips;
    });
    _service.OnTrainStateChanged.Subscribe(*_stay, [this](ExpressTrainState state) {
        if (state == ExpressTrainState::OnDestination)
            _totals.MaxMultiplierAllTime = std::max(_totals.MaxMultiplierAllTime, _service.LastMultiplier());
    });
}

void ExpressStatistics::End() {
    _stay.reset();
    _totals = {};
}

void ExpressStatistics::ShowPanel() {
    _isEmptied = false;
    if (!_view)
        _view = std::dynamic_pointer_cast<ExpressStatisticsView>(_panels.Create(TestersPanel::ExpressStatistics));
    _refreshing.Repeat(refreshTime, [this] { Refresh(); });
    Refresh();
}

void ExpressStatistics::HidePanel() {
    _refreshing.Cancel();
    if (_view)
        Retire(std::exchange(_view, nullptr));
}

void ExpressStatistics::ResetData() {
    _totals = {};
    _isEmptied = true;
    Refresh();
}

void ExpressStatistics::Refresh() {
    if (!_view)
        return;
    if (_isEmptied)
        _view->Clear();
    else
        _view->Show(_totals, _service.Room().Betters);
}

#include "moc_ExpressStatistics.cpp"
