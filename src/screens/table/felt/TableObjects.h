#pragma once

#include "game/table/ModeRules.h"
#include "game/table/Tile.h"
#include "sdk/core/NamedEnum.h"

// Everything that a table is made of, in every mode and season. The name of a seasonal object is that of the plain one
// with the season behind it, see `ThemeManager`.
NAMED_ENUM(
    ObjectName, BasicPlayerRack, BasicRemoteRack, BasicPlayerStack, BasicRemoteStack, BasicRemoteGrid, BasicPlayerPool,
    BasicRemotePool, BasicTableInfo, BasicTile, BasicGameProfileViewBottom, BasicGameProfileViewRight,
    BasicGameProfileViewTop, BasicGameProfileViewLeft, SpectatorChatBubble, DarkView, HostessView, TutorialPlayerStack,
    TutorialRemoteStack, TutorialPlayerRack, TutorialRemoteRack, TutorialPlayerPool, TutorialGrid, TutorialHand,
    TutorialTableInfo, CircleView, BasicRemoteGameProfileViewBottom, AdminRackView, TournamentPlayerRack,
    TournamentRemoteStack, TournamentPlayerStack, TournamentTableInfo, TournamentGameProfileViewBottom,
    TournamentGameProfileViewRight, TournamentGameProfileViewTop, TournamentGameProfileViewLeft, TournamentTileGridView,
    TournamentTile, TournamentRemoteRackView, TournamentPlayerPoolView, RiskyPlayerRack, RiskyTableInfo,
    RiskyGameProfileViewBottom, RiskyGameProfileViewRight, RiskyGameProfileViewTop, RiskyGameProfileViewLeft,
    RiskyTileGridView, RiskyTile, RiskyRemoteRackView, RiskyRemoteStackView, RiskyPlayerStackView, RiskyPlayerPoolView,
    RiskyTutorialPlayerStackView, RiskyTutorialRemoteStackView, RiskyTutorialPlayerRackView,
    RiskyTutorialRemoteRackView, RiskyTutorialPlayerPoolView, RiskyTutorialGridView, RiskyTutorialTableInfoView,
    TournamentTutorialPlayerStackView, TournamentTutorialRemoteStackView, TournamentTutorialPlayerRackView,
    TournamentTutorialRemoteRackView, TournamentTutorialPlayerPoolView, TournamentTutorialGridView,
    TournamentTutorialTableInfoView, SocialPlayerRack, SocialRemoteRack, SocialPlayerStack, SocialRemoteStack,
    SocialRemoteGrid, SocialPlayerPool, SocialRemotePool, SocialTableInfo, SocialTile, SocialGameProfileViewBottom,
    SocialGameProfileViewRight, SocialGameProfileViewTop, SocialGameProfileViewLeft, SocialRemoteGameProfileViewBottom,
    TutorialProfileViewBottom, TutorialProfileViewRight, TutorialProfileViewTop, TutorialProfileViewLeft,
    BasicRemoteGridRamadanTheme, SocialRemoteGridRamadanTheme, RiskyTileGridViewRamadanTheme,
    TournamentTileGridViewRamadanTheme, BasicGameProfileViewBottomRamadanTheme, BasicGameProfileViewRightRamadanTheme,
    BasicGameProfileViewTopRamadanTheme, BasicGameProfileViewLeftRamadanTheme,
    BasicRemoteGameProfileViewBottomRamadanTheme, SocialGameProfileViewBottomRamadanTheme,
    SocialGameProfileViewRightRamadanTheme, SocialGameProfileViewTopRamadanTheme, SocialGameProfileViewLeftRamadanTheme,
    SocialRemoteGameProfileViewBottomRamadanTheme, VoiceBasicTableInfo, VoiceBasicPlayerRack,
    BasicRemoteGridSummerTheme, SocialRemoteGridSummerTheme, RiskyTileGridViewSummerTheme,
    TournamentTileGridViewSummerTheme, BasicGameProfileViewBottomSummerTheme, BasicGameProfileViewRightSummerTheme,
    BasicGameProfileViewTopSummerTheme, BasicGameProfileViewLeftSummerTheme,
    BasicRemoteGameProfileViewBottomSummerTheme, SocialGameProfileViewBottomSummerTheme,
    SocialGameProfileViewRightSummerTheme, SocialGameProfileViewTopSummerTheme, SocialGameProfileViewLeftSummerTheme,
    SocialRemoteGameProfileViewBottomSummerTheme, BasicRemoteGridSpinWheelTheme, SocialRemoteGridSpinWheelTheme,
    RiskyTileGridViewSpinWheelTheme, TournamentTileGridViewSpinWheelTheme, BasicGameProfileViewBottomSpinWheelTheme,
    BasicGameProfileViewRightSpinWheelTheme, BasicGameProfileViewTopSpinWheelTheme,
    BasicGameProfileViewLeftSpinWheelTheme, BasicRemoteGameProfileViewBottomSpinWheelTheme,
    SocialGameProfileViewBottomSpinWheelTheme, SocialGameProfileViewRightSpinWheelTheme,
    SocialGameProfileViewTopSpinWheelTheme, SocialGameProfileViewLeftSpinWheelTheme,
    SocialRemoteGameProfileViewBottomSpinWheelTheme, BasicRemoteGridAutumnTheme, SocialRemoteGridAutumnTheme,
    RiskyTileGridViewAutumnTheme, TournamentTileGridViewAutumnTheme, BasicGameProfileViewBottomAutumnTheme,
    BasicGameProfileViewRightAutumnTheme, BasicGameProfileViewTopAutumnTheme, BasicGameProfileViewLeftAutumnTheme,
    BasicRemoteGameProfileViewBottomAutumnTheme, SocialGameProfileViewBottomAutumnTheme,
    SocialGameProfileViewRightAutumnTheme, SocialGameProfileViewTopAutumnTheme, SocialGameProfileViewLeftAutumnTheme,
    SocialRemoteGameProfileViewBottomAutumnTheme, Vorid51PlayerRack, Vorid51TableInfo, Vorid51GameProfileViewBottom,
    Vorid51GameProfileViewRight, Vorid51GameProfileViewTop, Vorid51GameProfileViewLeft, Vorid51TileGridView,
    Vorid51Tile, Vorid51RemoteRackView, Vorid51RemoteStackView, Vorid51PlayerStackView, Vorid51PlayerPoolView,
    BasicRemoteGridWinterTheme, SocialRemoteGridWinterTheme, RiskyTileGridViewWinterTheme,
    Vorid51TileGridViewWinterTheme, TournamentTileGridViewWinterTheme, BasicGameProfileViewBottomWinterTheme,
    BasicGameProfileViewRightWinterTheme, BasicGameProfileViewTopWinterTheme, BasicGameProfileViewLeftWinterTheme,
    BasicRemoteGameProfileViewBottomWinterTheme, SocialGameProfileViewBottomWinterTheme,
    SocialGameProfileViewRightWinterTheme, SocialGameProfileViewTopWinterTheme, SocialGameProfileViewLeftWinterTheme,
    SocialRemoteGameProfileViewBottomWinterTheme, BasicRemoteGridValentineTheme, SocialRemoteGridValentineTheme,
    RiskyTileGridViewValentineTheme, Vorid51TileGridViewValentineTheme, TournamentTileGridViewValentineTheme,
    BasicGameProfileViewBottomValentineTheme, BasicGameProfileViewRightValentineTheme,
    BasicGameProfileViewTopValentineTheme, BasicGameProfileViewLeftValentineTheme,
    BasicRemoteGameProfileViewBottomValentineTheme, SocialGameProfileViewBottomValentineTheme,
    SocialGameProfileViewRightValentineTheme, SocialGameProfileViewTopValentineTheme,
    SocialGameProfileViewLeftValentineTheme, SocialRemoteGameProfileViewBottomValentineTheme)

// The objects of each kind of table, and their pictures.
struct TableObjects {
    static QString FeltOf(GameType mode); // pictures
    static QString RackOf(GameType mode);

    // The object's picture, dressed for the season if there is one; a grid's picture is the felt below it. Empty if
    // there is no picture yet; then the log says so.
    static QString ArtOf(ObjectName name);

    // The picture of a tile. An okey looks like any other tile, or shows its gold side.
    static QString FaceOf(const Tile& tile, const ModeRules& rules, int32_t indicator, bool showsGold);
};
