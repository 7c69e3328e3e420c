#include "game/table/Tile.h"

TilePtr Tile::Make(int32_t id, int32_t indicator) {
    if (id < 0 || id >= TileCount)
        throw std::invalid_argument("There is no tile " + std::to_string(id));
    if (id >= FirstFakeJokerId)
        return std::make_shared<Tile>(Tile{id, id - FirstFakeJokerId + 1, TileColor::None});
    const Face face = FaceOf(id);
    return std::make_shared<Tile>(Tile{id, face.Number, face.Color, face == OkeyOf(indicator)});
}

TilePtr Tile::Make(Face face, bool isOfSecondDeck, bool isJoker) {
    const auto color = static_cast<int32_t>(face.Color);
    if (face.Number < 1 || face.Number > NumberCount || color < 0 || face.Color >= TileColor::None)
        throw std::invalid_argument("There is no such tile");
    const int32_t id = color * NumberCount + face.Number - 1 + (isOfSecondDeck ? DeckCount : 0);
    return std::make_shared<Tile>(Tile{id, face.Number, face.Color, isJoker});
}

QString Tile::ToString() const {
    return QString("[Id: %1] %2 %3%4")
        .arg(Id)
        .arg(NameOf(Color))
        .arg(Index)
        .arg(QLatin1String(IsJoker         ? " [JOKER]"
                           : IsFakeJoker() ? " [FAKE_JOKER]"
                                           : ""));
}

QString Tile::ColorNumberFormat() const { return NameOf(Color).toLower() + ':' + QString::number(Index); }
