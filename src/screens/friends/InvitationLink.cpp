#include "screens/friends/InvitationLink.h"

#include "game/foundation/localization/Localization.h"
#include "game/player/NativeShareComposer.h"

InvitationLink::InvitationLink(Client& client) : _client(client) {
    client.webLoggedIn.Subscribe(lifetime, [this](const WebLoginResponse& login) {
        if (login.status)
            _chips = login.external_invite_reward_chip;
    });
}

void InvitationLink::Share() const { _client.share.Share(Localization::Localized("app_request_title"), ""); }
