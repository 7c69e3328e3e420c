/*
 * Declares the player's events as plain structs that a caller fills by field name and hands to the
 * track service's Log. Each event has a constant Type, with the record's name, its version and any
 * members that are the same in every report, and a TELVO_FIELDS list that pairs a key to be sent
 * with the value for it. Most fields are optional, which keeps an unset one apart from a zero or
 * an empty text. The structs do not check their values or whether the set is complete.
 */
#pragma once

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TrackReport.h"

// Typed events about the player. A `ClientDeviceTs` is the second of the report; without any it is the millisecond.

struct TelvoTermsOfService {
    // The pair in braces is a fixed member: "counter" is "TOS" in every report of this type, so it
    // has no field of its own.
    static constexpr TelvoType Type{"count.terms_of_service", "1.0.0", {"counter", "TOS"}};
    TRACK_ENUM(EAction, View, "view", Accept, "accept")
    std::optional<EAction> Action;
    std::optional<int64_t> PlayerId;
    // The keys alternate with their values, and a key need not resemble its field: Action is sent
    // as "kingdom". Renaming a field is harmless to the receiver, renaming a key is not.
    TELVO_FIELDS(kingdom, Action, playerId, PlayerId)
};

struct TelvoPlayerActive {
    static constexpr TelvoType Type{"visit.player_active", "1.0.0"};
    std::optional<bool> IsActive;
    std::optional<QString> SNUid;
    std::optional<int64_t> AppLoadId;
    // The default is evaluated for each new object that is given no value here, so it is the time
    // of building the event. Passing std::nullopt explicitly leaves it unset.
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    TELVO_FIELDS(isActive, IsActive, SNUid, SNUid, appLoadId, AppLoadId, clientDeviceTs, ClientDeviceTs)
};

struct TelvoPlayerAuth {
    static constexpr TelvoType Type{"install.player_auth", "1.0.0"};
    std::optional<QString> Channel;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(channel, Channel, clientDeviceTs, ClientDeviceTs, clientId, ClientId, playerId, PlayerId)
};

struct TelvoPlayerDemographics {
    static constexpr TelvoType Type{"demographic.player_demographics", "1.0.0"};
    TRACK_ENUM(EGender, Other, "other", Male, "male", Female, "female")
    TRACK_ENUM(ESourceLocation, Internal, "internal", External, "external")
    QString SourceAppId; // these two and the next make one channel
    QString SurfaceLocation;
    ESourceLocation SourceLocation = ESourceLocation::Internal;
    std::optional<int64_t> Age;
    // An invalid date, which is the default, stands for an unknown one; its ISO text is empty.
    QDate BirthDate;
    std::optional<QString> City;
    std::optional<QString> Country;
    std::optional<QString> Email;
    std::optional<QString> FirstName;
    std::optional<EGender> Gender;
    std::optional<QString> IP;
    std::optional<QString> LastName;
    std::optional<QString> Phone;
    std::optional<int64_t> PlayerId;
    std::optional<QString> State;
    std::optional<QString> ZipCode;

    // Joins the three source fields into one text: "shop", "banner" and External give
    // "shop_banner_external". Without an app or a surface the result is a null string, since a
    // channel with a gap in it would name no source.
    QString GetChannel() const {
        if (SourceAppId.isEmpty() || SurfaceLocation.isEmpty())
            return {};
        const bool isExternal = SourceLocation == ESourceLocation::External;
        return SourceAppId + '_' + SurfaceLocation + (isExternal ? "_external" : "_internal");
    }
    // A value may be an expression as well as a field. The channel is put together here from its
    // parts, and the date becomes text such as "1990-05-03".
    TELVO_FIELDS(channel, GetChannel(), age, Age, birthDate, BirthDate.toString(Qt::ISODate), city, City, country,
                 Country, email, Email, firstName, FirstName, gender, Gender, ip, IP, lastName, LastName, phone, Phone,
                 playerId, PlayerId, state, State, zip, ZipCode)
};

struct TelvoUserAgent {
    static constexpr TelvoType Type{"count.user_agent", "1.0.0", {"counter", "user_agent"}};
    std::optional<QString> Browser;
    std::optional<QString> BrowserVersion;
    std::optional<QString> OperatingSystem;
    std::optional<QString> Locale;
    std::optional<QString> UserAgent;
    std::optional<int64_t> AppLoadId;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    // The browser's details go under general keys, so the order of the pairs matters to the reader
    // only in this way: "class" is the operating system and "family" the locale, not the other way
    // round.
    TELVO_FIELDS(kingdom, Browser, phylum, BrowserVersion, class, OperatingSystem, family, Locale, genus, UserAgent,
                 appLoadId, AppLoadId, clientId, ClientId, playerId, PlayerId)
};

// What the age gate of a region showed, and what the player said.
struct TelvoAgeGate {
    // Kept apart from the events so that submit and view share the same enumerations and send the
    // same words for a gate.
    TRACK_ENUM(EGateType, Hard, "hard", Soft, "soft")
    TRACK_ENUM(EInputType, Age, "age", Birthdate, "birthdate", Range, "range", Binary, "binary")
};

struct TelvoComplianceAgeGateError {
    static constexpr TelvoType Type{
        "count.compliance_age_gate_error", "1.0.0", {"counter", "compliance_age_gate_error"}};
    std::optional<QString> Action;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(kingdom, Action, clientId, ClientId, playerId, PlayerId)
};

struct TelvoComplianceAgeGateProfile {
    static constexpr TelvoType Type{
        "count.compliance_age_gate_profile", "1.0.0", {"counter", "compliance_age_gate_profile"}};
    std::optional<int64_t> ComplianceSuccess; // 1 or 0
    std::optional<QString> MinDob;
    std::optional<QString> MaxDob;
    std::optional<int64_t> AppLoadId;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    // The success goes out as "value", a number, which is why the field is an integer and not a
    // bool. The two dates of birth are texts and are sent as they were given.
    TELVO_FIELDS(value, ComplianceSuccess, phylum, MinDob, class, MaxDob, appLoadId, AppLoadId, clientId, ClientId,
                 playerId, PlayerId)
};

struct TelvoComplianceAgeGateSubmit {
    using EGateType = TelvoAgeGate::EGateType;
    using EInputType = TelvoAgeGate::EInputType;
    // The second pair fixes "kingdom" as well. With "counter" it tells a submit from a view, so a
    // caller has no action to set.
    static constexpr TelvoType Type{
        "count.compliance_age_gate_submit", "1.0.0", {"counter", "compliance_age_gate_submit"}, {"kingdom", "submit"}};
    std::optional<int64_t> ComplianceSuccess; // 1 or 0
    std::optional<EGateType> GateType;
    std::optional<EInputType> InputType;
    std::optional<QString> YarbVariant;
    std::optional<int64_t> AppLoadId;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(value, ComplianceSuccess, phylum, GateType, class, InputType, family, YarbVariant, appLoadId,
                 AppLoadId, clientId, ClientId, playerId, PlayerId)
};

struct TelvoComplianceAgeGateView {
    using EGateType = TelvoAgeGate::EGateType;
    using EInputType = TelvoAgeGate::EInputType;
    // The counterpart of the submit event, with the same keys for gate, input and variant. It has
    // no "value", as a view has no outcome yet.
    static constexpr TelvoType Type{
        "count.compliance_age_gate_view", "1.0.0", {"counter", "compliance_age_gate_view"}, {"kingdom", "view"}};
    std::optional<EGateType> GateType;
    std::optional<EInputType> InputType;
    std::optional<QString> YarbVariant;
    std::optional<int64_t> AppLoadId;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(phylum, GateType, class, InputType, family, YarbVariant, appLoadId, AppLoadId, clientId, ClientId,
                 playerId, PlayerId)
};

struct TelvoFriendList {
    // The version belongs to this type alone; the other types in this file are at "1.0.0".
    static constexpr TelvoType Type{"message.friend_list", "1.0.1"};
    TRACK_ENUM(EAction, Created, "created", Accepted, "accepted", Viewed, "viewed", Deleted, "deleted")
    TRACK_ENUM(EGroup, Invite, "invite", Bond, "bond")
    TRACK_ENUM(EChannel, Graph, "graph", GameClient, "game_client", GameBackend, "game_backend")
    std::optional<EAction> Action;
    std::optional<EGroup> Group;
    std::optional<EChannel> Channel;
    std::optional<int64_t> Sender;
    // One report can name several players. An unset list differs from an empty one, which is a
    // value.
    std::optional<std::vector<int64_t>> Recipient;
    // Action and Group go under "overrideFamily" and "overrideKingdom", whereas the notification
    // events below send their action as "status".
    TELVO_FIELDS(overrideFamily, Action, overrideKingdom, Group, channel, Channel, fromPlayerId, Sender,
                 targetPlayerIds, Recipient)
};

// A notification on its way to the player, or what became of it.
struct TelvoMessagingNotificationLocal {
    static constexpr TelvoType Type{"message.messaging_notification_local", "1.0.0"};
    // "canceled" exists only here; the scheduled event has an enumeration of its own without it.
    // The two EAction types are therefore distinct, and a value of one does not fit the other.
    TRACK_ENUM(EAction, Sent, "sent", Failed, "failed", Received, "received", Opened, "opened", Clicked, "clicked",
               Canceled, "canceled", Scheduled, "scheduled")
    TRACK_ENUM(ESourceChannel, Pn, "pn", Email, "email", A2u, "a2u", Sms, "sms", Facebook, "facebook", Twitter,
               "twitter", Feed, "feed")
    std::optional<EAction> Action;
    std::optional<ESourceChannel> SourceChannel;
    std::optional<int64_t> FromPlayerId;
    TELVO_FIELDS(status, Action, channel, SourceChannel, fromPlayerId, FromPlayerId)
};

struct TelvoMessagingNotificationScheduled {
    static constexpr TelvoType Type{"message.messaging_notification_scheduled", "1.0.0"};
    TRACK_ENUM(EAction, Sent, "sent", Failed, "failed", Received, "received", Opened, "opened", Clicked, "clicked",
               Scheduled, "scheduled")
    using ESourceChannel = TelvoMessagingNotificationLocal::ESourceChannel;
    std::optional<EAction> Action;
    std::optional<ESourceChannel> SourceChannel;
    std::optional<int64_t> FromPlayerId;
    std::optional<QString> CampaignIdAndName;
    std::optional<QString> TemplateIdAndName;
    std::optional<QString> InstanceId;
    // Campaign, template and instance use the override keys for class, family and genus; the first
    // three pairs match those of the local event.
    TELVO_FIELDS(status, Action, channel, SourceChannel, fromPlayerId, FromPlayerId, overrideClass, CampaignIdAndName,
                 overrideFamily, TemplateIdAndName, overrideGenus, InstanceId)
};
