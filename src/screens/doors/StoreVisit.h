#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Task.h"

// From where the player comes.
NAMED_ENUM(StoreOrigin, Main, Risky, Vorid51, Tournament, Lobby, NotEnough, Game, FriendsPopup, Inbox, InGameChat,
           CreateSocialTable, CreateVoiceBasicTable, SpinWheel, Express, FortuneTeller, FortuneTellerSpinWheel)
NAMED_ENUM(StoreSection, Chips, Tickets, SocialPackage, Pepsi, Vodafone, FritoLay, Gillette)

// The same for reports; they go out under these names.
NAMED_ENUM(PurchaseLocation, lobby, table, room, tournament_lobby, risky_101_lobby, risky_51_lobby, spin_wheel,
           fortune_teller_spin_wheel, express_101, fortune_teller)

NAMED_ENUM(PurchaseState, None, Success, Cancelled, OfferWallOpened, Failed, AppIsOnBackground)

// What the player has done in the store. What he has bought lands after it has closed: the second task ends when it
// has, or at once if there is nothing to come. After `None` it is cancelled.
struct StoreResult {
    PurchaseState State;
    Task<void> Landed;
};

// Where the player buys, from anywhere.
struct StoreVisit {
    using Result = StoreResult;

    StoreOrigin From = StoreOrigin::Main;
    StoreSection Section = StoreSection::Chips;

    // For the reports of what he buys here.
    QString Location = "lobby";
    QString Reason = "shop";
    QString Context = {}; // such as the room

    // Something needs the Social Pack, and he has none.
    static StoreVisit ForPackage(StoreOrigin from, const QString& context) {
        return {from, StoreSection::SocialPackage, "social_package", "social_package_not_available", context};
    }
};
