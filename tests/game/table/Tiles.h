#pragma once

#include "game/table/TileSet.h"

#include <QStringList>

// Tiles as a test writes them: "r5 b12 k1 y7" are red 5, blue 12, black 1 and yellow 7, "f" is a fake joker and "*" an
// okey. The same face again comes from the second deck. The indicator is yellow 6, so the okey is yellow 7.
constexpr int32_t testIndicator = 3 * 13 + 5;

inline std::vector<TilePtr> Tiles(const QString& text) {
    std::vector<int32_t> ids;
    for (const QString& word : text.split(' ', Qt::SkipEmptyParts)) {
        const auto color = static_cast<int32_t>(QString("rbky").indexOf(word[0]));
        int32_t id = word == "f"   ? Tile::FirstFakeJokerId
                     : word == "*" ? 3 * 13 + 6
                                   : color * 13 + word.mid(1).toInt() - 1;
        if (std::ranges::find(ids, id) != ids.end())
            id += word == "f" ? 1 : Tile::DeckCount;
        ids.push_back(id);
    }
    std::vector<TilePtr> tiles;
    for (const int32_t id : ids)
        tiles.push_back(Tile::Make(id, testIndicator));
    return tiles;
}

inline std::string Write(const TilePtr& tile) {
    if (!tile)
        return "-";
    if (tile->IsEmpty())
        return "?";
    return tile->IsJoker         ? "*"
           : tile->IsFakeJoker() ? "f"
                                 : "rbky"[static_cast<size_t>(tile->Color)] + std::to_string(tile->Index);
}

inline std::string Write(const std::vector<TilePtr>& tiles) {
    std::string text;
    for (const TilePtr& tile : tiles)
        text += (text.empty() ? "" : " ") + Write(tile);
    return text;
}

inline TileSetPtr MakeSet(const QString& text) { return std::make_shared<TileSet>(Tiles(text), testIndicator, 101); }
