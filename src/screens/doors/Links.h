#pragma once

#include "game/Client.h"
#include "game/foundation/DeepLink.h"
#include "game/messages/LoginMessages.h"
#include "game/messages/MenuItemType.h"
#include "screens/doors/MailboxVisit.h"
#include "screens/doors/StoreVisit.h"
#include "sdk/core/Event.h"
#include "sdk/core/Single.h"

enum class TournamentSelectionType : int32_t;

// Follows a notification, a page in the browser or a campaign: each names a screen, and the data that it needs.
class Links : public Single<Links> {
public:
    using Parameters = DeepLink::Values;

    explicit Links(Client& client);

    // Does nothing if the player may not go there, or sits at a table.
    void Follow(DeepLinkType type, const Parameters& parameters = {}, bool isGameRunning = true);

    void OpenFrames(); // of the player's own profile

    // The screen is open already, and turns to another section.
    Event<StoreSection> storeTurned;
    Event<EMailboxSection> mailboxTurned;
    Event<> profileTurned; // to the player's frames

private:
    void OpenStore(StoreSection section);
    void OpenMailbox(EMailboxSection section);
    void OpenMode(MenuItemType type, int32_t fromLevel) const;
    void OpenTournament(MenuItemType type, TournamentSelectionType selection) const;
    void JoinFriends(const Parameters& parameters, bool isGameRunning) const;

    Client& _client;
    RiskyInfo _levels;

public:
    Lifetime lifetime;
};
