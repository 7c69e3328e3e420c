#include "game/table/ModeRules.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array modeRules{
    ModeRules{.Mode = GameType::Basic,
              .ServerMode = ServerGameType::Default,
              .HasTimeBonus = true,
              .TakesGifts = true,
              .League = ELeagueEvent::CHAMPIONSHIPS_101},
    ModeRules{.Mode = GameType::Tournament,
              .ServerMode = ServerGameType::Tournament,
              .OpensWithoutLeftTile = true,
              .HasBids = true,
              .Statistics = StatisticsSection::Tournament},
    ModeRules{.Mode = GameType::Risky,
              .ServerMode = ServerGameType::Risky,
              .HasMultiplierTiles = true,
              .HasBids = true,
              .League = ELeagueEvent::RUDOV101,
              .Statistics = StatisticsSection::Risky},
    ModeRules{.Mode = GameType::Social,
              .ServerMode = ServerGameType::Social,
              .HasTimeBonus = true,
              .IsAmongFriends = true,
              .TakesGifts = true,
              .League = ELeagueEvent::CHAMPIONSHIPS_101},
    ModeRules{.Mode = GameType::Voice,
              .ServerMode = ServerGameType::Default,
              .HasTimeBonus = true,
              .IsAmongFriends = true,
              .TakesGifts = true,
              .League = ELeagueEvent::CHAMPIONSHIPS_101},
    ModeRules{.Mode = GameType::Vorid51,
              .ServerMode = ServerGameType::Vorid51,
              .BasePenalty = 51,
              .MinRunScore = 50,
              .HasPairs = false,
              .HasMultiplierTiles = true,
              .HasBids = true,
              .League = ELeagueEvent::VORID51,
              .Statistics = StatisticsSection::Vorid51,
              .HiddenPoolCount = 21},
};
static_assert(modeRules.size() == EnumNames(GameType()).size(), "each kind of table needs its rules");
static_assert(std::ranges::find(modeRules, ServerGameType(), &ModeRules::ServerMode) == modeRules.end(),
              "each kind of table needs the server's name for it");

template <class Kind> const ModeRules& RulesWith(Kind ModeRules::* field, Kind kind) {
    const auto found = std::ranges::find(modeRules, kind, field);
    return found == modeRules.end() ? modeRules.front() : *found;
}

} // namespace

const ModeRules& ModeRules::Of(GameType mode) { return RulesWith(&ModeRules::Mode, mode); }

const ModeRules& ModeRules::Of(ServerGameType mode) { return RulesWith(&ModeRules::ServerMode, mode); }
