/*
 * Turns game modes, themed objects and tiles into the names of what is drawn for them. A mode
 * selects a grid and a rack, such a name leads through the current theme to a picture path in one
 * constant list, and a tile gets a face name put together from prefixes. Nothing is stored between
 * calls, so apart from the theme the answers depend on the arguments alone.
 */
#include "views/table/TableObjects.h"

#include "engine/panels/ThemeManager.h"
#include "game/foundation/Logger.h"

namespace {

struct ObjectArt {
    ObjectName name;
    const char* art;
};

// In winter the green felt has its own picture, see `Art`.
constexpr std::array objects{
    ObjectArt{ObjectName::BasicRemoteGrid, "ui/scenes/felt-green"},
    ObjectArt{ObjectName::BasicRemoteGridRamadanTheme, "ui/scenes/felt-plum"},
    ObjectArt{ObjectName::BasicRemoteGridSummerTheme, "ui/scenes/felt-blue"},
    ObjectArt{ObjectName::BasicRemoteGridSpinWheelTheme, "ui/scenes/felt-plum"},
    ObjectArt{ObjectName::BasicRemoteGridValentineTheme, "ui/scenes/felt-burgundy"},
    ObjectArt{ObjectName::SocialRemoteGrid, "ui/scenes/felt-green"},
    ObjectArt{ObjectName::RiskyTileGridView, "ui/scenes/felt-burgundy"},
    ObjectArt{ObjectName::Vorid51TileGridView, "ui/scenes/felt-burgundy"},
    ObjectArt{ObjectName::TournamentTileGridView, "ui/scenes/felt-blue"},
    ObjectArt{ObjectName::BasicPlayerRack, "table/racks/rack-classic"},
    ObjectArt{ObjectName::VoiceBasicPlayerRack, "table/racks/rack-social"},
    ObjectArt{ObjectName::SocialPlayerRack, "table/racks/rack-social"},
    ObjectArt{ObjectName::RiskyPlayerRack, "table/racks/rack-risky"},
    ObjectArt{ObjectName::Vorid51PlayerRack, "table/racks/rack-risky"},
    ObjectArt{ObjectName::TournamentPlayerRack, "table/racks/rack-tournament"},
};

} // namespace

// Voice shares the grid of Social here, though `PlayerRackOf` tells the two apart. A mode without
// a case gets the basic grid.
ObjectName TableObjects::GridOf(GameType mode) {
    switch (mode) {
    case GameType::Social:
    case GameType::Voice:
        return ObjectName::SocialRemoteGrid;
    case GameType::Risky:
        return ObjectName::RiskyTileGridView;
    case GameType::Vorid51:
        return ObjectName::Vorid51TileGridView;
    case GameType::Tournament:
        return ObjectName::TournamentTileGridView;
    default:
        return ObjectName::BasicRemoteGrid;
    }
}

ObjectName TableObjects::PlayerRackOf(GameType mode) {
    switch (mode) {
    case GameType::Social:
        return ObjectName::SocialPlayerRack;
    case GameType::Voice:
        return ObjectName::VoiceBasicPlayerRack;
    case GameType::Risky:
        return ObjectName::RiskyPlayerRack;
    case GameType::Vorid51:
        return ObjectName::Vorid51PlayerRack;
    case GameType::Tournament:
        return ObjectName::TournamentPlayerRack;
    default:
        return ObjectName::BasicPlayerRack;
    }
}

// Tries the theme's variant first and then the plain name, so a variant without an entry in
// `objects` falls back to the ordinary picture. Without a theme manager both tries use the plain
// name.
QString TableObjects::ArtOf(ObjectName name) {
    const ThemeManager* theme = ThemeManager::Find();
    for (const ObjectName each : {theme ? theme->ConvertToTheme(name) : name, name}) {
        const auto found = std::ranges::find(objects, each, &ObjectArt::name);
        if (found != objects.end())
            return found->art;
    }
    // Reached when neither name has an entry. The caller gets an empty path, so a new object needs
    // its line in `objects`.
    Logger::Error("[TableObjects] Nothing is drawn for " + NameOf(name));
    return "";
}

// The order of the prefixes is fixed: "times-" comes before "fake" or "okey-". A multiplying okey
// with its gold side up therefore begins with "times-okey-".
QString TableObjects::FaceOf(const Tile& tile, const ModeRules& rules, int32_t indicator, bool showsGold) {
    if (tile.IsEmpty())
        return "back";
    const QString times = rules.HasMultiplierTiles && tile.IsMultiplier(indicator) ? "times-" : "";
    if (tile.IsFakeJoker())
        return times + "fake";
    return times + (tile.IsJoker && showsGold ? "okey-" : "") + tile.ColorNumberFormat().replace(':', '-');
}
