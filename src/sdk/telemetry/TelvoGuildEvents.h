/*
 * Describes one guild event as a plain set of optional fields, together with the list of valid
 * names and the words that its enumerations are sent as. A caller names the event, sets the fields
 * that belong to it and hands it to RecordOf, which decides the member that each field is sent
 * under. Which fields suit which name is not checked; the name is, and only in RecordOf.
 */
#pragma once

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TrackReport.h"

// What happens in a guild. All of these events are alike but for their names; each uses the fields that it needs:
//
//     telemetry.LogEvent(RecordOf(TelvoGuildEvent{.Name = "kick_out", .GuildId = 42, .TargetPlayer = 77}));
struct TelvoGuildEvent {
    // RecordOf compares with these exactly, case included, and appends the name to the record's
    // type. A new event has to be listed here before it can give a valid record.
    static constexpr std::array Names{"accept_invite",
                                      "accept_request",
                                      "add_member",
                                      "add_role",
                                      "cancel_invite_player",
                                      "cancel_request_to_join",
                                      "compliance_cancel_request_to_join",
                                      "compliance_delete_guild",
                                      "compliance_remove_member",
                                      "create_guild",
                                      "decline_invite",
                                      "decline_request",
                                      "delete_guild",
                                      "guild_player_ban",
                                      "guild_player_unban",
                                      "invite_player",
                                      "join",
                                      "kick_out",
                                      "leave_guild",
                                      "player_prune_demote",
                                      "player_prune_remove",
                                      "remove_role",
                                      "request_to_join",
                                      "system_ban",
                                      "system_unban",
                                      "update_guild_attribute",
                                      "update_guild_currency",
                                      "update_guild_meta",
                                      "update_player_attribute",
                                      "update_player_currency",
                                      "update_playerguild_attribute",
                                      "update_playerguild_currency",
                                      "update_playerguild_meta",
                                      "update_player_meta"};
    TRACK_ENUM(TelvoGuildEnvironment, Dev, "dev", Stage, "stage", Prod2, "prod2")
    TRACK_ENUM(TelvoGuildSource, GuildsService, "guilds_service", Nakama, "nakama")
    TRACK_ENUM(EGuildInviteStatus, Open, "open", Closed, "closed", Secret, "secret")
    TRACK_ENUM(GuildRole, Leader, "LEADER", Member, "MEMBER", User, "USER", System, "SYSTEM")

    QString Name;
    std::optional<TelvoGuildEnvironment> Environment;
    std::optional<TelvoGuildSource> GuildSource;
    std::optional<int64_t> GuildId;
    std::optional<QString> RoleRank; // see `Rank`
    // Sent as "family", which AttributeValue uses too.
    std::optional<int64_t> TargetPlayer;
    // Sent as "genus", which Role, GuildInviteStatus and AttributeName use too.
    std::optional<int64_t> MemberCount;
    std::optional<QString> Role; // that was added or removed
    std::optional<EGuildInviteStatus> GuildInviteStatus;
    std::optional<QString> AttributeName;
    std::optional<QString> AttributeValue;
    // Has three states: unset sends no "class", false sends "nonroll_up", and true sends "rollup"
    // for update_guild_currency but "roll_up" for the other names.
    std::optional<bool> IsRolledUp; // of a currency
    std::optional<int64_t> PlayerId;
    // Taken when the event is built without a value for it, so an event that is kept for a while
    // carries the time of its making, not of its logging.
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();

    static QString Rank(GuildRole role, int32_t rank);
};

TrackRecord RecordOf(const TelvoGuildEvent& event); // an invalid one for a name that is none
