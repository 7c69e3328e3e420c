#include "screens/menu/MenuVideos.h"

#include "engine/popups/MessagePopup.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/foundation/web/WebService.h"
#include "game/messages/TableMessages.h"
#include "game/player/CurrentUser.h"
#include "screens/doors/ModeCard.h"
#include "screens/doors/TableDoor.h"
#include "screens/doors/VideoDoor.h"

MenuVideos::MenuVideos(Client& client) : _client(client) {
    ModeCards::Instance().Add({.Type = MenuItemType::TrainingRoom,
                               .Look = "training",
                               .Title = "ui_menu_watch_and_play",
                               .Enter = [this] { PlayGift(); },
                               .IsThere = [](const MenuItem&) { return VideoDoor::Instance().HasVideos(); }});
}

Task<QString> MenuVideos::Offer() {
    if (!VideoDoor::Instance().HasVideos())
        co_return QString();
    const auto status = co_await _client.web.Ask<RewardedVideoStatusResponse>(WebCalls::RewardedVideoStatus,
                                                                              {{"uid", _client.user.UserId}});
    if (!status)
        co_return QString();
    _status = *status;
    co_return Localization::Localized(status->TYPE == "ticket" ? "rewarded_video_button_title_ticket"
                                                               : "rewarded_video_button_title_chip",
                                      {Formats::DecimalFormat(status->AMOUNT)});
}

// The server pays for it.
Task<void> MenuVideos::Watch() {
    const bool isAllowed = _status.Status();
    if (isAllowed && co_await VideoDoor::Instance().Watch(RewardedVideoType::MainView) != RewardedAdResult::Cancelled)
        co_return;
    if (!_status.MESSAGE.isEmpty())
        MessagePopup::ShowSuccess(_status.MESSAGE);
}

Task<void> MenuVideos::PlayGift() {
    if (co_await VideoDoor::Instance().Watch(RewardedVideoType::WatchAndPlay) != RewardedAdResult::Rewarded)
        co_return;
    _client.reports.StartFrom(game_start_location::play_now_lobby);
    TableDoor::Instance().Ask(WatchAndPlayRequest());
}
