#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/player/VipService.h"
#include "screens/friends/ChipGiftsView.h"
#include "screens/friends/FriendGifts.h"

class ChipGiftsController : public Popup<ChipGiftsView> {
public:
    explicit ChipGiftsController(Client& client) : _client(client), _gifts(client) {}

    PanelName Panel() const override { return PanelName::FriendsInviteView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnClosed() override;
    void RefreshLocalizedItemsOnView() override { view->ShowVip(_vip); }
    Task<void> Fetch();
    void ShowFriends();

    Task<void> CollectAndSend();
    Task<void> Collect(std::vector<QString> senders);
    Task<void> Send(std::vector<QString> receivers);
    bool MayGive(); // or he is told why not

    Client& _client;
    FriendGifts _gifts;
    VipModel _vip;
};
