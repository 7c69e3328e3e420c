#pragma once

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(SoundType, RiskyHitBonus = 0, RiskyHit1, RiskyHit2, RiskyHit3, RiskyHit4, RiskyHit5, RiskyHit6, RiskyHit7,
           RiskyHit8, RiskyHit9, RiskyHit10, RiskyHitImpact, TileTransitionClose = 987, TileTransitionOpen,
           CampaignGiftbox, Win, TileTick, MyTurn, Lost, LevelUp, InAppPurchase, FiveSec, Coins, ButtonClick,
           SpinWheelAmbientEarth = 1002, SpinWheelAmbientAir, SpinWheelAmbientWater, SpinWheelAmbientFire,
           SpinWheelOpen, SpinWheelClose, SpinWheelTransition, SpinWheelSpinning, SpinWheelSpinClick, SpinWheelClapping,
           SpinWheelCoinRain, SpinWheelStepUnlocked, SpinWheelEventCompleted, SpinWheelHudLogoSpinning, SpinWheelWin,
           LobbyBackground = 2000, LobbyBackgroundRamadanTheme, LobbyBackgroundSummerTheme,
           LobbyBackgroundSpinWheelTheme, LobbyBackgroundAutumnTheme, LeagueRewardPopupOpen, LeagueRewardPopupClose,
           LeagueRewardPopupChestAndCoinCounter, TimeBonusCoin, BeepHapticTest, LobbyBackgroundWinterTheme,
           LobbyBackgroundValentineTheme, ExpressEventEnterEvent = 3000, ExpressEventEnterFromCollectBets,
           ExpressEventEnterWithFog, ExpressEventFlyingChipRotating = 3004, ExpressEventInfoBarHide,
           ExpressEventInfoBarShow, ExpressEventPlaceBetBarAnimationCompleted, ExpressEventGirlAppearedIn,
           ExpressEventButtonAnimationCompleted, ExpressEventStationBackgroundNoise, ExpressEventSuitcaseDropped = 3012,
           ExpressEventSuitcaseEnter, ExpressEventTrainBell, ExpressEventTrainFinishJourneySmokeVfx,
           ExpressEventTrainGotBet, ExpressEventTrainJourneyAboutToStart, ExpressEventTrainOnJourneyLoop,
           ExpressEventTrainShineVfx, ExpressEventDoorEnter, ExpressEventDoorExit, ExpressEventPlaceBetButtonClicked,
           ExpressEventFlyingChipsEnterToChimney, ExpressEventWithdrawn, FortuneTellerAmbient = 4000,
           FortuneTellerSingleCupOpen, FortuneTellerSingleCupClose, FortuneTellerIntro, FortuneTellerRewardShown,
           FortuneTellerTournamentCardsSwoosh, FortuneTellerIntoTheCaravan, FortuneTellerCollectKeySpawnTurn,
           FortuneTellerFirstTimeEnterGirlSound, FortuneTellerEnterGameTransition, FortuneTellerCollectSingleCompleted,
           FortuneTellerJoinButtonSpawned, FortuneTellerJoinButtonClicked, FortuneTellerFlyRewardItem,
           FortuneTellerGirlSpawnInCaravan, FortuneTellerRewardsPanelExit, FortuneTellerRewardsPanelEnter,
           FortuneTellerStepIteration, FortuneTellerCollectSingleItem, FortuneTellerMultiplier,
           FortuneTellerAllCupsOpens, FortuneTellerAllCupsHides, FortuneTellerBigRewardsInGame,
           FortuneTellerBigRewardsInLobby)

// What the phone may do along with a sound. `Pattern` is the vibration that belongs to the sound.
NAMED_ENUM(HapticPresetType, None = -1, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact,
           RigidImpact, SoftImpact, Pattern)
