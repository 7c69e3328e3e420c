#include "game/lobby/RiskyMode.h"

#include "game/player/analytics/Analytics.h"

const RiskyMode* RiskyMode::Of(GameType mode) {
    static constexpr std::array all{
        RiskyMode{GameType::Risky, "risky_101", 7s, "rules_risky", "game_will_start", &RoomsManager::RiskyRooms,
                  &RoomsManager::RiskyEvents},
        RiskyMode{GameType::Vorid51, "risky_51", 5s, "rules_vorid51", "game_starting", &RoomsManager::Vorid51Rooms,
                  &RoomsManager::Vorid51Events},
    };
    const auto found = std::ranges::find(all, mode, &RiskyMode::Mode);
    return found == all.end() ? nullptr : &*found;
}

void RiskyMode::Track(const RoomsManager& rooms, const RiskyRoom* room, AnalyticsEvent event, const QString& id) const {
    const auto& events = (rooms.*Events)();
    if (events.empty())
        return;
    EventUnit unit;
    unit.Add(events.front().GetActiveEventId()).Add(events.front().GetTypeTaxonomyKey());
    if (!id.isEmpty())
        unit.Add(id);
    event.Counter = Counter;
    event.Class = room ? RoomRules::GetFormattedPhylum(*room) : "";
    event.Attribute = unit;
    Analytics::Track(event);
}
