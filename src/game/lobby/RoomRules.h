#pragma once

#include "game/messages/Rooms.h"
#include "game/messages/User.h"

NAMED_ENUM(RejectReason, NotEnoughChips, NotEnoughLevel, NotEnoughUserBought, NotEnoughUserBoughtAndLevel,
           NotEnoughChipsAndLevel, TooGoodToPlay, SocialPackageNotAvailable, None)

// Whether a room admits a player, and why not.
struct RoomRules {
    static RejectReason CanJoin(const BaseRoom& room, const User& user, bool hasSocialPackage);
    static RejectReason CanJoin(const RiskyRoom& room, const User& user, bool hasSocialPackage);

    // At a table with that stake. A refusal for chips then speaks of the table: see `ExplainTable`.
    static RejectReason CanJoinTable(const BaseRoom& room, RejectReason roomsReason, int64_t bet, const User& user);

    static QString Explain(const BaseRoom& room, RejectReason reason);
    static QString ExplainTable(const BaseRoom& room, RejectReason reason, int64_t bet);

    static int32_t MinBet(const BaseRoom& room); // the least chips that a reject rule names, or 0

    static QString GetFormattedPhylum(const RiskyRoom& room); // the kind of room, for telemetry
};
