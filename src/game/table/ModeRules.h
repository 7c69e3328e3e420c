#pragma once

#include "game/foundation/web/LeagueEvents.h"
#include "game/messages/TableRecords.h"
#include "game/social/SocialModels.h"

// What tells the kinds of tables apart.
struct ModeRules {
    GameType Mode = GameType::Basic;
    ServerGameType ServerMode{}; // what the server calls it; classic and voice tables share one name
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

    static const ModeRules& Of(GameType mode);
    static const ModeRules& Of(ServerGameType mode); // classic for any other, as watch-and-play
};
