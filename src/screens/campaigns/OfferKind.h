#pragma once

#include "game/foundation/web/StoreRecords.h"
#include "screens/doors/Campaigns.h"

NAMED_ENUM(OfferType, Auto, Welcome, Chip, Sale, Sunday, Chosen, Ticket, GiftGame, DailyBonus, AdFree, Dlc)

// From when on its time runs.
enum class OfferTime { Never, Fetch, FirstOpening };

// What tells the offers of the store's packages apart.
struct OfferKind {
    OfferType Type = OfferType::Auto;
    const char* Package = "";
    Campaign Place; // in the queue

    const char* Title = "special_discount";
    const char* Art = "store/offer-chips";
    const char* Kingdom = "lobby"; // of a purchase's report; null for none
    const char* Class = "offer";
    bool IsSeenReported = false;
    OfferTime Time = OfferTime::Never;
    int32_t ButtonPriority = 0; // 0 for one that never has the menu's button
    int64_t MostExtras = 0;     // that the server may add to what was bought

    // On this device.
    const char* BoughtKey = nullptr;
    const char* ShownKey = nullptr;
    int DaysBetween = 0;

    bool Sells(const ProductItem& product) const;
    static const std::vector<OfferKind>& All();
};
