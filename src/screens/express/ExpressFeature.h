#pragma once

#include "engine/popups/MessagePopup.h"
#include "game/foundation/localization/Localization.h"
#include "screens/express/ExpressController.h"
#include "screens/express/ExpressRulesPopup.h"

// A train that leaves with stakes on board.
class ExpressFeature {
public:
    explicit ExpressFeature(Client& client) : _client(client) {
        _door.board = [this](EEventDirectory from) { Board(from); };
        client.express.OnReturned.Subscribe(lifetime, [this] { Show(EEventDirectory::AutoOpen); });
    }

    static std::vector<PanelRow> Panels() { return {ExpressController::Row(), ExpressRulesPopup::Row()}; }

private:
    Task<void> Board(EEventDirectory from) {
        Undo loading = LoadingController::Instance().Show();
        const auto result = co_await _client.express.EnterEvent();
        loading = {};
        if (result == ExpressEventJoinRoomResponseResult::Success)
            co_await Show(from);
        else if (result != ExpressEventJoinRoomResponseResult::ServerDeployment)
            co_await MessagePopup::ShowError(Localization::Localized("default_error_message_2"));
    }
    Task<void> Show(EEventDirectory from) {
        return Foyer::Instance().EnterLobby(Make<ExpressController>(_client, from), [] { return false; });
    }

    Client& _client;
    ExpressDoor _door;

public:
    Lifetime lifetime;
};
