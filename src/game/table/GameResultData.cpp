#include "game/table/GameResultData.h"

#include "sdk/core/Saturated.h"

#include <algorithm>

bool GameResultData::Row::IsAIPlayer() const {
    const int64_t id = UserId.toLongLong();
    return id >= -4 && id <= -1;
}

GameResultData::GameResultData(const GameResultResponse& result, bool isTeamGame) : _isTeamGame(isTeamGame) {
    for (const GameResultPlayer& player : result.Players)
        _players.push_back({player});
    Sort();
}

GameResultData::GameResultData(const TournamentGameResultResponse& result, bool isTeamGame) : _isTeamGame(isTeamGame) {
    for (const TournamentGameResultPlayer& player : result.Players) {
        _players.push_back({{.UserId = player.UserId,
                             .Name = player.Name,
                             .Chips = player.Chips,
                             .Level = player.Level,
                             .IsWinner = player.IsWinner,
                             .WonExperience = player.WonExperience,
                             .Score = player.Score},
                            true});
    }
    Sort();
}

bool GameResultData::IsDrawGame() const { return std::ranges::all_of(_players, &Row::IsWinner); }

// Players come by seat, and partners sit opposite each other.
void GameResultData::Sort() {
    if (!_isTeamGame) {
        std::ranges::sort(_players, {}, [](const Row& row) { return std::pair(!row.IsWinner, row.Score); });
    } else if (!IsDrawGame()) {
        std::vector<Row> losers;
        std::ranges::copy_if(_players, std::back_inserter(losers), [](const Row& row) { return !row.IsWinner; });
        std::erase_if(_players, [](const Row& row) { return !row.IsWinner; });
        std::ranges::copy(losers, std::back_inserter(_players));
    } else if (_players.size() > 2) {
        std::swap(_players[1], _players[2]);
    }
}

PlayerGameResult GameResultData::GetPlayerGameResult(size_t index) const {
    if (IsDrawGame())
        return PlayerGameResult::Draw;
    return _players.at(index).IsWinner ? PlayerGameResult::Winner : PlayerGameResult::Loser;
}

int32_t GameResultData::GetScore(size_t index) const {
    const size_t half = _players.size() / 2;
    if (!_isTeamGame)
        return _players.at(index).Score;
    return index == 0 ? SumUp(0, half) : SumUp(half, _players.size());
}

int32_t GameResultData::SumUp(size_t begin, size_t end) const {
    int32_t sum = 0;
    for (size_t i = begin; i < end; ++i)
        sum = Saturated::Sum(sum, _players[i].Score);
    return sum;
}
