#pragma once

#include "game/messages/Rooms.h"
#include "game/player/CurrentUser.h"

NAMED_ENUM(RejectReason, NotEnoughChips, NotEnoughLevel, NotEnoughUserBought, NotEnoughUserBoughtAndLevel,
           NotEnoughChipsAndLevel, TooGoodToPlay, SocialPackageNotAvailable, None)

// What a room asks of a player. The local player is judged by all chips, also by those not yet shown on the screen.
struct Applicant {
    Applicant(const User& user) : Applicant(user, user.Chips) {}
    Applicant(const CurrentUser& user) : Applicant(user, user.Unprocessed().Chips) {}

    int64_t Chips;
    int64_t BoughtChips;
    int32_t Level;

private:
    Applicant(const User& user, int64_t chips) : Chips(chips), BoughtChips(user.UserBoughtChips), Level(user.Level) {}
};

// Whether a room admits a player, and why not.
struct RoomRules {
    static RejectReason CanJoin(const BaseRoom& room, const Applicant& player, bool hasSocialPackage);
    static RejectReason CanJoin(const RiskyRoom& room, const Applicant& player, bool hasSocialPackage);

    // At a table with that stake. A refusal for chips then speaks of the table: see `ExplainTable`.
    static RejectReason CanJoinTable(const BaseRoom& room, RejectReason roomsReason, int64_t bet,
                                     const Applicant& player);

    static QString Explain(const BaseRoom& room, RejectReason reason);
    static QString ExplainTable(const BaseRoom& room, RejectReason reason, int64_t bet);

    static int32_t MinBet(const BaseRoom& room); // the least chips that a reject rule names, or 0

    static QString GetFormattedPhylum(const RiskyRoom& room); // the kind of room, for telemetry
};
