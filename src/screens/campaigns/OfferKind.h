#pragma once

#include "game/foundation/web/StoreRecords.h"
#include "screens/doors/Campaigns.h"

NAMED_ENUM(OfferType, Auto, Welcome, Chip, Sale, Sunday, Chosen, Ticket, GiftGame, DailyBonus, AdFree, Dlc)

// When the countdown of an offer starts.
enum class OfferTime { Never, Fetch, FirstOpening };

// What the offers of the store's packages differ in.
struct OfferKind {
    OfferType Type = OfferType::Auto;
    const char* Package = "";
    Campaign Place; // in the queue of campaigns

    const char* Title = "special_discount";
    const char* Art = "store/offer-chips";
    const char* Kingdom = "lobby"; // for the report of a purchase; nullptr: none is sent
    const char* Class = "offer";
    bool IsSeenReported = false;
    OfferTime Time = OfferTime::Never;
    int32_t ButtonPriority = 0; // 0: the offer never has the menu's button
    int64_t MostExtras = 0;     // the most that the server may add to a purchase

    // Keys of the preferences on this device.
    const char* BoughtKey = nullptr;
    const char* ShownKey = nullptr;
    int DaysBetween = 0;

    bool Sells(const ProductItem& product) const;
    static const std::vector<OfferKind>& All();
};
