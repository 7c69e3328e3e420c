#include "screens/menu/OtherGames.h"

#include "engine/popups/WebPage.h"
#include "game/foundation/Logger.h"
#include "game/player/analytics/Analytics.h"

namespace {

// From MenuItemType::Quillon on.
constexpr std::array trackStrings{"quillon:v1", "tamber:v1", "harrow:v1", "dovrane:v1", "dovrane:v2"};

void Track(const char* what, const OtherGames::Game& game) {
    Analytics::Track({.Counter = "cross_game",
                      .Attribute = Analytics::GetSessionId(),
                      .Kingdom = what,
                      .Phylum = "cross_card:lobby",
                      .Class = game.TrackString,
                      .Family = Analytics::GetDeviceId() + ':' + Analytics::GetDeviceId(),
                      .Genus = Analytics::GetUserInfo()});
}

} // namespace

void OtherGames::SetLinks(const std::vector<MenuItem>& items) {
    _games.clear();
    for (const MenuItem& item : items) {
        const auto place = static_cast<size_t>(MenuItemTypeForId(item.Id)) - static_cast<size_t>(MenuItemType::Quillon);
        if (place >= trackStrings.size())
            continue;
        std::erase_if(_games, [&](const Game& game) { return game.TrackString == trackStrings[place]; });
        _games.push_back({item.Name, item.RedirectUrl, trackStrings[place]});
        Track("view", _games.back());
    }
}

void OtherGames::Open(const Game& game) {
    Track("click", game);
    if (!WebPage::Open(game.Url))
        Logger::Info("[DiscoverOtherGamesController]::" + game.Name + " url not found or url is empty.");
}
