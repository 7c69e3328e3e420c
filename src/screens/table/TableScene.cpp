#include "screens/table/TableScene.h"

#include "game/lobby/GameReports.h"
#include "game/lobby/RoomsManager.h"

std::vector<Player> TableScene::Players() const {
    std::vector<Player> players;
    for (int32_t place = 0; place < table.GetPlayerCount(); ++place)
        players.push_back(table.GetRack(place).GetPlayer());
    return players;
}

bool TableScene::IsFull() const {
    return std::ranges::none_of(Players(),
                                [](const Player& player) { return player.UserId.isEmpty() || player.IsAIPlayer(); });
}

bool TableScene::IsGift() const {
    const RoomPtr room = client.rooms.CurrentRoom();
    return room ? room->IsWatchAndPlay : isSaidToBeGift;
}

StoreVisit TableScene::WayToStore(StoreSection section) const {
    const bool needsTickets = table.GetRules().Mode == GameType::Tournament;
    return {.From = StoreOrigin::Game,
            .Section = needsTickets ? StoreSection::Tickets : section,
            .Location = NameOf(PurchaseLocation::table),
            .Context = client.reports.RoomPhylum()};
}
