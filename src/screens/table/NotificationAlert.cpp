#include "screens/table/NotificationAlert.h"

#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"

void NotificationAlert::TriggerAlert(InGameNotification alert, const QStringList& values) {
    constexpr std::array keys{"joinable_tile_thrown_alert",
                              "okey_tile_thrown_alert",
                              "invalid_hand_opened_alert",
                              "opened_with_left_tile_alert",
                              "okey_tile_captured_alert",
                              "okey_tile_captured_alert",
                              "not_your_turn_alert",
                              "your_turn_alert",
                              "you_won_turn_bet_alert",
                              "opponent_won_turn_bet_alert",
                              "pull_tile_first_alert",
                              "pulled_tile_not_opened_alert",
                              "spectator_joined_table_alert",
                              "opponent_invalid_hand_opened_alert",
                              "opponent_joinable_tile_thrown_alert",
                              "opponent_okey_tile_thrown_alert",
                              "opened_run_sets",
                              "opened_pair_sets",
                              "slow_connection_alert",
                              "open_hand_before_join_alert",
                              "no_joinable_tile_alert",
                              "no_tiles_to_recall_alert",
                              "no_pulled_tile_from_left_alert",
                              "nobody_opened_pair_before_alert",
                              "opened_pair_before_alert",
                              "double_okey_one_pair_set_alert",
                              "join_more_than_two_alert",
                              "recall_before_push_left_back_alert",
                              "tile_picked_already",
                              "opponent_okey_tile_captured_alert",
                              "opponent_okey_tile_captured_alert",
                              "opponent_opened_with_left_tile_alert",
                              "cant_pull_tile_at_first_turn_alert",
                              "vorid51_opened_pair_before_alert"};
    const auto index = static_cast<size_t>(alert);
    if (index < keys.size())
        InfoBar::Instance().TriggerMessage(Localization::Localized(keys[index], values));
}
