#pragma once

#include "game/lobby/RiskyMode.h"
#include "game/messages/MenuItemType.h"
#include "screens/doors/LessonVisit.h"
#include "screens/hud/HudView.h"

// What the lobbies of Risky and 51 differ in.
struct RiskyLobbyMode {
    const RiskyMode& Mode;
    const char* Name; // for the log
    MenuItemType Card;
    const char* Look; // name of its picture
    const char* Title;
    const char* LockTitle;
    const char* ClosedText;
    HudDirectory Hud;
    int32_t RiskyInfo::* Level;       // from which level the mode is open
    std::optional<LessonKind> Lesson; // given by the hostess before the first game

    static const std::array<RiskyLobbyMode, 2>& All() {
        static const std::array all{
            RiskyLobbyMode{*RiskyMode::Of(GameType::Risky), "Risky", MenuItemType::Risky, "risky", "ui_menu_risky",
                           "risky_restriction_popup_title", "risky_expire_text", HudDirectory::RiskyLobby,
                           &RiskyInfo::LevelRestriction, LessonKind::Risky},
            RiskyLobbyMode{*RiskyMode::Of(GameType::Vorid51),
                           "Vorid51",
                           MenuItemType::Vorid51,
                           "vorid51",
                           "51_card_title",
                           "vorid51_restriction_popup_title",
                           "51_expire_text",
                           HudDirectory::Vorid51Lobby,
                           &RiskyInfo::LevelRestrictionVorid51,
                           {}},
        };
        return all;
    }
};
