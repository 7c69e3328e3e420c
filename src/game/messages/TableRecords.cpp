#include "game/messages/TableRecords.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "sdk/core/RecordCodec.h"

template struct RecordCodec<MaxWinCounts>;
template struct RecordCodec<TournamentInfo>;
template struct RecordCodec<Player>;
template struct RecordCodec<GameData>;
template struct RecordCodec<SeatPlayerInfo>;
template struct RecordCodec<TableStatus>;

// An id that is no number is not a computer player's.
bool Player::IsAIPlayer() const {
    const int64_t id = UserId.toLongLong();
    return (id >= -4 && id <= -1) || (id >= 115 && id <= 118);
}

std::vector<Player> TablePlayers(const std::vector<Player>& players) {
    std::vector<Player> seated = players;
    std::erase_if(seated, &Player::IsSpectator);
    return seated;
}

std::vector<Player> SpectatorPlayers(const std::vector<Player>& players) {
    std::vector<Player> spectators = players;
    std::erase_if(spectators, std::not_fn(&Player::IsSpectator));
    return spectators;
}

QStringList GameData::SettingTexts() const {
    return {Localization::Localized(IsTeamGame ? "team_game" : "solo_game"), Formats::RoundFormat(MaxRound),
            Localization::Localized(IsHelpGame ? "help_game" : "no_help_game"),
            Localization::Localized(IsIncrementGame ? "incremental_game" : "non_incremental_game")};
}

TableStatus TableStatus::Of(const GameData& table) {
    return {.Bet = table.Bet,
            .Help = table.IsHelpGame,
            .Inc = table.IsIncrementGame,
            .Team = table.IsTeamGame,
            .MaxRound = table.MaxRound,
            .Round = table.Round,
            .TableId = table.TableId,
            .VoiceChat = table.VoiceChat};
}
