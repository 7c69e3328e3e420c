#pragma once

#include "screens/table/GameCreator.h"

class TableFeature {
public:
    explicit TableFeature(Client& client) : _tables(client) {}

    static std::vector<PanelRow> Panels() {
        return {TableController::Row(),
                GameStartPopup::Row(),
                GameStartPopup::RowWithBids(),
                GameStartPopup::RowOfTournament(),
                ResultPopup::Row(),
                ResultPopup::RowOfTournament(),
                Scoreboard::Row(),
                LevelUpPopup::Row(),
                FriendRequestPopup::Row(),
                TableChat::Row(),
                AdminTools::Row()};
    }

private:
    GameCreator _tables;
};
