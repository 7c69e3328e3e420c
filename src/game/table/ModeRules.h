#pragma once

#include "game/foundation/web/LeagueEvents.h"
#include "game/messages/TableRecords.h"
#include "game/social/SocialModels.h"

#include <array>

// What tells the kinds of tables apart.
struct ModeRules {
    GameType Mode = GameType::Basic;
    int32_t BasePenalty = 101;
    int32_t MinRunScore = 100; // an opening is worth more than this
    int32_t MinPairs = 4;      // and has more than these
    bool HasPairs = true;
    bool HasMultiplierTiles = false;   // see `Tile::IsMultiplier`
    bool OpensWithoutLeftTile = false; // a tile taken from the left must not be needed to open
    bool HasBids = false;              // tickets decide who begins
    bool HasTimeBonus = false;
    bool IsAmongFriends = false; // its owner decides who may sit
    bool TakesGifts = false;
    ELeagueEvent League = ELeagueEvent::NONE;
    StatisticsSection Statistics = StatisticsSection::Basic;
    int32_t HiddenPoolCount = 20; // the pile shows how many tiles are left when they are fewer

    static const ModeRules& Of(GameType mode) {
        static constexpr std::array all{
            ModeRules{.Mode = GameType::Basic,
                      .HasTimeBonus = true,
                      .TakesGifts = true,
                      .League = ELeagueEvent::CHAMPIONSHIPS_101},
            ModeRules{.Mode = GameType::Tournament,
                      .OpensWithoutLeftTile = true,
                      .HasBids = true,
                      .Statistics = StatisticsSection::Tournament},
            ModeRules{.Mode = GameType::Risky,
                      .HasMultiplierTiles = true,
                      .HasBids = true,
                      .League = ELeagueEvent::RUDOV101,
                      .Statistics = StatisticsSection::Risky},
            ModeRules{.Mode = GameType::Social,
                      .HasTimeBonus = true,
                      .IsAmongFriends = true,
                      .TakesGifts = true,
                      .League = ELeagueEvent::CHAMPIONSHIPS_101},
            ModeRules{.Mode = GameType::Voice,
                      .HasTimeBonus = true,
                      .IsAmongFriends = true,
                      .TakesGifts = true,
                      .League = ELeagueEvent::CHAMPIONSHIPS_101},
            ModeRules{.Mode = GameType::Vorid51,
                      .BasePenalty = 51,
                      .MinRunScore = 50,
                      .HasPairs = false,
                      .HasMultiplierTiles = true,
                      .HasBids = true,
                      .League = ELeagueEvent::VORID51,
                      .Statistics = StatisticsSection::Vorid51,
                      .HiddenPoolCount = 21},
        };
        static_assert(all.size() == EnumNames(GameType()).size(), "each kind of table needs its rules");
        const auto found = std::ranges::find(all, mode, &ModeRules::Mode);
        return found == all.end() ? all.front() : *found;
    }
};
