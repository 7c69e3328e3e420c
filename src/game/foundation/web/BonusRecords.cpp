#include "game/foundation/web/BonusRecords.h"

#include "sdk/core/threading/TimeUtil.h"

#include <algorithm>

bool AdDisplayRule::CanPassRule(int64_t chips, int64_t tickets, int32_t level) const {
    int64_t own = 0;
    if (field == "chip")
        own = chips;
    else if (field == "ticket")
        own = tickets;
    else if (field == "level")
        own = level;
    else
        return false;
    if (relation == ">")
        return own > value;
    if (relation == ">=")
        return own >= value;
    if (relation == "<")
        return own < value;
    if (relation == "<=")
        return own <= value;
    return (relation == "=" || relation == "==") && own == value;
}

bool AdStatus::IsAvailableInFutureDate() const {
    return until_seconds >= 1 && TimeUtil::CurrentTimestamp() < next_reward_timestamp;
}

bool AdStatus::CanShowAd(int64_t chips, int64_t tickets, int32_t level) const {
    return !IsAvailableInFutureDate() && std::ranges::all_of(rules, [&](const AdDisplayRule& rule) {
        return rule.CanPassRule(chips, tickets, level);
    });
}

const AdStatus* AdDisplayRulesResponse::Find(const QString& name) const {
    const auto found = std::ranges::find(ads, name, &AdStatus::name);
    return found == ads.end() ? nullptr : &*found;
}

PartnerType PartnerChannel::PartnerType() const {
    constexpr std::array names{"", "PEPSI", "VODAFONE", "FRITOLAY", "GILLETTE"};
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? ::PartnerType::None : static_cast<::PartnerType>(found - names.begin());
}
