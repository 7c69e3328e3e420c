#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/player/VipService.h"
#include "screens/doors/FriendsVisit.h"
#include "screens/friends/ChipGiftsView.h"
#include "screens/friends/FriendGifts.h"
#include "sdk/core/Undo.h"

class ChipGiftsController : public Popup<ChipGiftsView> {
public:
    ChipGiftsController(Client& client, const ChipGiftsVisit& visit)
        : _client(client),
          _gifts(client),
          _collected(visit.Collected) {}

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
    bool MayGive(); // if not, tells the player why
    void TellFailure();

    Client& _client;
    FriendGifts _gifts;
    VipModel _vip;
    int64_t _collected = 0; // chips that have not flown to the balance yet
    Undo _heldBalances;
};
