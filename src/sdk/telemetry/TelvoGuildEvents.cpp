/*
 * Turns a guild event into the record that telemetry logs. RecordOf checks the name first, then
 * files the fields under the general members that the guild events share, and puts the name into
 * the record's type, so "kick_out" becomes "count.guilds_kick_out". Rank makes the text that a
 * caller puts into RoleRank beforehand.
 */
#include "sdk/telemetry/TelvoGuildEvents.h"

#include "sdk/core/util/Preconditions.h"

QString TelvoGuildEvent::Rank(GuildRole role, int32_t rank) {
    constexpr auto words = TrackWords(GuildRole());
    const auto place = static_cast<size_t>(role);
    // A role beyond the list takes the last word, so `at` is not asked for an index it lacks.
    return QString("%1:%2").arg(place < words.size() ? words.at(place) : words.back()).arg(rank);
}

TrackRecord RecordOf(const TelvoGuildEvent& event) {
    const auto isName = [&](const char* name) { return event.Name == name; };
    if (!Preconditions::True(std::ranges::any_of(TelvoGuildEvent::Names, isName), "There is no guild event {0}",
                             event.Name))
        return {};
    // The currency of the guild itself has a word of its own.
    const char* rollUp = event.Name == "update_guild_currency" ? "rollup" : "roll_up";
    TrackMembers visit;
    visit("kingdom", event.Name);
    visit("attribute", event.Environment);
    visit("counter", event.GuildSource);
    visit("value", event.GuildId);
    visit("phylum", event.RoleRank);
    // "family" and "genus" also carry text fields, so the numbers filed there go through AsText.
    visit("family", AsText{event.TargetPlayer});
    visit("family", event.AttributeValue);
    visit("genus", AsText{event.MemberCount});
    visit("genus", event.Role);
    visit("genus", event.GuildInviteStatus);
    visit("genus", event.AttributeName);
    if (event.IsRolledUp)
        visit("class", *event.IsRolledUp ? rollUp : "nonroll_up");
    visit("playerId", event.PlayerId);
    visit("clientDeviceTs", event.ClientDeviceTs);
    return TelvoRecord("count.guilds_" + event.Name, "1.0.0", visit.Object(), TelvoTime::OfTheEvent);
}
