#include "screens/leagues/LeagueLook.h"

namespace {

constexpr std::array looks{
    LeagueLook{ELeagueEvent::CHAMPIONSHIPS_101, "ui_menu_league_champions", "classic",
               "league_world_champs_rules_text_1", "league_world_champs_open_not_eligible_popup_message",
               "league_world_champs_open_not_eligible_action_button", MenuItemType::None},
    LeagueLook{ELeagueEvent::RUDOV101, "ui_menu_league_risky", "risky", "league_rudov101_rules_text_1",
               "league_rudov101_open_not_eligible_popup_message",
               "league_rudov101_open_not_eligible_popup_action_button", MenuItemType::Risky},
    LeagueLook{ELeagueEvent::VORID51, "ui_menu_league_51", "vorid", "league_vorid51_rules_text_1",
               "league_vorid51_open_not_eligible_popup_message", "league_vorid51_open_not_eligible_popup_action_button",
               MenuItemType::Vorid51},
    LeagueLook{ELeagueEvent::SPIN_WHEEL, "ui_menu_league_wheel", "wheel", "league_rules_spin_text_1_updated",
               "league_spin_wheel_open_not_eligible_popup_message",
               "league_spin_wheel_open_not_eligible_popup_action_button", MenuItemType::None},
    LeagueLook{ELeagueEvent::EXPRESS101, "ui_menu_league_express", "express", "league_rules_express_event_1",
               "league_express_event_open_not_eligible_popup_message", nullptr, MenuItemType::None}};

} // namespace

const LeagueLook* LeagueLook::Of(ELeagueEvent kind) {
    const auto* const look = std::ranges::find(looks, kind, &LeagueLook::LeagueEvent);
    return look == looks.end() ? nullptr : look;
}
