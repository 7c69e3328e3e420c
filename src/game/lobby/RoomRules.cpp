#include "game/lobby/RoomRules.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomTexts.h"

namespace {

// The same limits twice: first the level says whether the rule concerns the player, then the chips whether it rejects.
bool IsRejected(const RejectRule& rule, const Applicant& player) {
    const auto isWithin = [](int64_t value, std::optional<int32_t> min, std::optional<int32_t> max) {
        return (min && value >= *min) || (max && value <= *max);
    };
    return rule.Kind != RejectRuleKind::None && isWithin(player.Level, rule.Limits.MinLevel, rule.Limits.MaxLevel)
           && isWithin(player.Chips, rule.Limits.MinChips, rule.Limits.MaxChips);
}

RejectReason CanJoinVip(const BaseRoom& room, const Applicant& player) {
    const bool hasBought = player.BoughtChips >= room.MinBoughtChips;
    if (player.Chips < room.MinChips) {
        return player.Level < room.MinLevel && !hasBought && room.MinBoughtChips > room.MinChips
                   ? RejectReason::NotEnoughUserBought
                   : RejectReason::NotEnoughChips;
    }
    if (player.Level >= room.MinLevel || (room.MinBoughtChips >= 1 && hasBought))
        return RejectReason::None;
    return hasBought ? RejectReason::NotEnoughUserBought : RejectReason::NotEnoughUserBoughtAndLevel;
}

} // namespace

RejectReason RoomRules::CanJoin(const BaseRoom& room, const Applicant& player, bool hasSocialPackage) {
    if (room.IsSocial()) {
        return player.Chips < room.MinChips ? RejectReason::NotEnoughChips
               : hasSocialPackage           ? RejectReason::None
                                            : RejectReason::SocialPackageNotAvailable;
    }
    if (room.IsVip)
        return CanJoinVip(room, player);
    if (std::ranges::any_of(room.RejectRules, [&](const RejectRule& rule) { return IsRejected(rule, player); }))
        return RejectReason::TooGoodToPlay;
    const bool hasLevel = player.Level >= room.MinLevel;
    const bool hasBought = player.BoughtChips >= room.MinBoughtChips;
    if (player.Chips < room.MinChips)
        return hasLevel ? RejectReason::NotEnoughChips : RejectReason::NotEnoughChipsAndLevel;
    if (room.IsRoomStarsClub() && room.MinBoughtChips >= 1 && !hasBought)
        return hasLevel ? RejectReason::NotEnoughUserBought : RejectReason::NotEnoughLevel;
    const bool isAdmittedByPurchase = !room.IsRoomStarsClub() && room.MinBoughtChips >= 1 && hasBought;
    return hasLevel || isAdmittedByPurchase ? RejectReason::None : RejectReason::NotEnoughLevel;
}

RejectReason RoomRules::CanJoin(const RiskyRoom& room, const Applicant& player, bool hasSocialPackage) {
    if (player.Chips < room.MinChips)
        return RejectReason::NotEnoughChips;
    const int32_t most = MinBet(room);
    if (most != 0 && player.Chips > most)
        return RejectReason::TooGoodToPlay;
    return CanJoin(static_cast<const BaseRoom&>(room), player, hasSocialPackage);
}

int32_t RoomRules::MinBet(const BaseRoom& room) {
    const auto rule =
        std::ranges::find_if(room.RejectRules, [](const RejectRule& each) { return each.Limits.MinChips.has_value(); });
    return rule == room.RejectRules.end() ? 0 : *rule->Limits.MinChips;
}

RejectReason RoomRules::CanJoinTable(const BaseRoom& room, RejectReason roomsReason, int64_t bet,
                                     const Applicant& player) {
    const bool betCountsFirst = roomsReason == RejectReason::None || room.IsSocial();
    return betCountsFirst && player.Chips < bet ? RejectReason::NotEnoughChips : roomsReason;
}

QString RoomRules::ExplainTable(const BaseRoom& room, RejectReason reason, int64_t bet) {
    if (reason == RejectReason::NotEnoughChips && room.MinChips < bet)
        return Localization::Localized("not_enough_chips_to_sit", {Formats::ChipFormat(bet)});
    return Explain(room, reason);
}

QString RoomRules::Explain(const BaseRoom& room, RejectReason reason) {
    const auto chips = [](int64_t amount) { return Formats::DecimalFormat(amount); };
    const QString level = QString::number(room.MinLevel);
    switch (reason) {
    case RejectReason::NotEnoughChips:
        return Localization::Localized("chip_room_reject", {chips(room.MinChips)});
    case RejectReason::NotEnoughLevel:
        return Localization::Localized("level_room_reject", {level});
    case RejectReason::NotEnoughUserBought:
        return Localization::Localized("user_bought_room_reject",
                                       {level, chips(room.MinBoughtChips), chips(room.MinCost)});
    case RejectReason::NotEnoughUserBoughtAndLevel:
        return Localization::Localized("user_bought_or_level_room_reject", {level, chips(room.MinBoughtChips)});
    case RejectReason::NotEnoughChipsAndLevel:
        return Localization::Localized("level_and_chip_room_reject", {level, chips(room.MinChips)});
    case RejectReason::TooGoodToPlay:
        return Localization::Localized("too_good_room_reject", {RoomTexts::NameOf(room)});
    case RejectReason::SocialPackageNotAvailable:
        return Localization::Localized("social_package_room_enter_no_social_package_reject", {RoomTexts::NameOf(room)});
    case RejectReason::None:
        break;
    }
    return "None";
}

QString RoomRules::GetFormattedPhylum(const RiskyRoom& room) {
    const int32_t minBet = MinBet(room);
    return QString("%1:%2:%3").arg(room.Bet).arg(room.MinChips).arg(minBet == 0 ? "---" : QString::number(minBet));
}
