#pragma once

#include "game/messages/TableRecords.h"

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
    int32_t HiddenPoolCount = 20; // the pile shows how many tiles are left when they are fewer

    static const ModeRules& Of(GameType mode) {
        static constexpr std::array all{
            ModeRules{.Mode = GameType::Basic, .HasTimeBonus = true},
            ModeRules{.Mode = GameType::Tournament, .OpensWithoutLeftTile = true, .HasBids = true},
            ModeRules{.Mode = GameType::Risky, .HasMultiplierTiles = true, .HasBids = true},
            ModeRules{.Mode = GameType::Social, .HasTimeBonus = true},
            ModeRules{.Mode = GameType::Voice, .HasTimeBonus = true},
            ModeRules{.Mode = GameType::Vorid51,
                      .BasePenalty = 51,
                      .MinRunScore = 50,
                      .HasPairs = false,
                      .HasMultiplierTiles = true,
                      .HasBids = true,
                      .HiddenPoolCount = 21},
        };
        const auto found = std::ranges::find(all, mode, &ModeRules::Mode);
        return found == all.end() ? all.front() : *found;
    }
};
