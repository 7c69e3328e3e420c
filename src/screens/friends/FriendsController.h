#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/friends/FriendGifts.h"
#include "screens/friends/FriendsView.h"

class FriendsController : public Popup<FriendsView> {
public:
    explicit FriendsController(Client& client) : _client(client), _gifts(client) {}

    PanelName Panel() const override { return PanelName::FriendsView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { ShowAll(); }
    void FollowTables();

    Task<void> Fetch();
    Task<void> FetchGifts();
    void Report() const;
    void ShowAll();
    void ShowFriends();
    FriendRow RowOf(const Friend& player) const;
    bool MayJoin(const Friend& player) const;

    void WriteTo(const QString& userId);
    void Join(const QString& userId);
    Task<void> Collect(QString userId);
    Task<void> Send(QString userId);
    Task<void> AnswerAppeal();

    Client& _client;
    FriendGifts _gifts;
    bool _isFetched = false; // also true if the list was refused
    Timer _tables;           // of friends at voice tables
};
