#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Task.h"

// Where the player comes from.
NAMED_ENUM(StoreOrigin, Main, Risky, Vorid51, Tournament, Lobby, NotEnough, Game, FriendsPopup, Inbox, InGameChat,
           CreateSocialTable, CreateVoiceBasicTable, SpinWheel, Express, FortuneTeller, FortuneTellerSpinWheel)
NAMED_ENUM(StoreSection, Chips, Tickets, SocialPackage, Pepsi, Vodafone, FritoLay, Gillette)

// The same for reports, which use exactly these names.
NAMED_ENUM(PurchaseLocation, lobby, table, room, tournament_lobby, risky_101_lobby, risky_51_lobby, spin_wheel,
           fortune_teller_spin_wheel, express_101, fortune_teller)

NAMED_ENUM(PurchaseState, None, Success, Cancelled, OfferWallOpened, Failed, AppIsOnBackground)

// What the player has done in the store. `Landed` ends when the goods are in the HUD, which happens after the store has
// closed, or at once if there is nothing to see. After `None` it is cancelled.
struct StoreResult {
    PurchaseState State;
    Task<void> Landed;
};

// The store, from anywhere in the game.
struct StoreVisit {
    using Result = StoreResult;

    StoreOrigin From = StoreOrigin::Main;
    StoreSection Section = StoreSection::Chips;

    // For reports of purchases in this store.
    QString Location = "lobby";
    QString Reason = "shop";
    QString Context = {}; // for example the room

    // For a player without the Social Pack who wants something that needs it.
    static StoreVisit ForPackage(StoreOrigin from, const QString& context) {
        return {from, StoreSection::SocialPackage, "social_package", "social_package_not_available", context};
    }
};
