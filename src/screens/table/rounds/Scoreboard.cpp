#include "screens/table/rounds/Scoreboard.h"

#include "engine/kit/Portraits.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomTexts.h"

namespace {

constexpr std::array soloSeats{0, 1, 2, 3}; // by column
constexpr std::array teamSeats{0, 2, 1, 3};

QString OrDash(int32_t number) { return number == 0 ? "-" : QString::number(number); }

} // namespace

void ScoreboardView::SetScoreboardData(const ScoreboardData& data) {
    const GameData& table = data.Data;
    const auto& seats = table.IsTeamGame ? teamSeats : soloSeats;
    std::vector<ScorePlayer> players;
    for (const int32_t seat : seats) {
        const auto player = std::ranges::find_if(
            data.Players, [&](const Player& each) { return each.Position == seat && !each.UserId.isEmpty(); });
        const bool isPerson = player != data.Players.end() && !player->IsAIPlayer();
        players.push_back(
            {isPerson ? Faces::NameOf(player->UserId, player->Name) : Localization::Localized("player_computer"),
             Formats::ChipFormat(isPerson ? player->Chips : 0),
             isPerson ? player->UserId : QString::number(-1 - seat)});
    }
    _players.Set(std::move(players));

    std::array<int64_t, 4> totals{};
    std::vector<ScoreRow> rows;
    for (int32_t round = 0; round < std::min(table.MaxRound, ScoreboardData::mostRounds); ++round) {
        ScoreRow row{round + 1, {"", "", "", ""}, {"", "", "", ""}};
        for (size_t column = 0; column < seats.size() && round < std::ssize(data.RoundScores); ++column) {
            const int32_t seat = seats[column];
            if (seat >= std::ssize(data.RoundScores[round]))
                continue;
            const PlayerScore& score = data.RoundScores[round][seat];
            row.Scores[column] = OrDash(score.Score);
            row.Penalties[column] = OrDash(score.Penalty);
            totals[table.IsTeamGame ? seat % 2 : seat] += int64_t(score.Score) + score.Penalty;
        }
        rows.push_back(std::move(row));
    }
    _rows.Set(std::move(rows));
    _totals.clear();
    for (int32_t side = 0; side < (table.IsTeamGame ? 2 : 4); ++side)
        _totals += QString::number(totals[side]);
    _settings = RoomTexts::SettingsOf(TableStatus::Of(table));
    Q_EMIT changed();
}

PanelRow Scoreboard::Row() {
    return {PanelName::ScoreboardPanel,
            QUrl("qrc:/qt/qml/Okey/Table/rounds/ScoreboardPanel.qml"),
            {Layer::GamePopup, 10},
            [](PanelView& panel) {
                ScoreboardData data{{.IsHelpGame = true, .MaxRound = 11}};
                data.Players = {{.Position = 0, .UserId = "7", .Name = "Mert", .Chips = 128'450},
                                {.Position = 1, .UserId = "-21", .Name = "Elif", .Chips = 310'500},
                                {.Position = 2, .UserId = "-22", .Name = "Zeynep", .Chips = 86'200}};
                data.RoundScores = {{{-101, 0}, {64, 0}, {202, 101}, {18, 0}}, {{35, 0}, {-101, 0}, {71, 0}, {202, 0}}};
                qobject_cast<ScoreboardView*>(&panel)->SetScoreboardData(data);
            }};
}

void Scoreboard::OnViewLoaded() { view->SetScoreboardData(_data); }

#include "moc_Scoreboard.cpp"
