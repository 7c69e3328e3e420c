#pragma once

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TrackReport.h"

// Typed events about where a player came from, and whether the player may be followed. This platform never asks.

struct TelvoAppsflyerInitialization {
    static constexpr TelvoType Type{"count.appsflyer_initialization", "1.0.0", {"counter", "appsflyer_initialization"}};
    TRACK_ENUM(EAction, Initialize, "initialize", Bypass, "bypass")
    std::optional<EAction> Action;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(kingdom, Action, clientId, ClientId, playerId, PlayerId)
};

struct TelvoAppsflyerDeviceTracking {
    static constexpr TelvoType Type{
        "associate.appsflyer_device_tracking", "1.0.2", {"attribute", "appsflyer_device_tracking"}};
    TRACK_ENUM(EDeviceIdType, Idfv, "idfv", Idfa, "idfa", Gpsadid, "gpsadid", Aid, "aid", Duid, "duid")
    std::optional<QString> Afid;
    std::optional<QString> DeviceId;
    std::optional<EDeviceIdType> DeviceIdType;
    std::optional<QString> OsVersion;
    std::optional<QString> Platform;
    std::optional<QString> DeviceModel;
    std::optional<QString> AppVersion;
    std::optional<QString> SnId;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    std::optional<int64_t> ClientId;
    TELVO_FIELDS(value4, Afid, value1, DeviceId, family, DeviceIdType, kingdom, OsVersion, phylum, Platform, class,
                 DeviceModel, genus, AppVersion, overrideSnid, SnId, clientDeviceTs, ClientDeviceTs, clientId, ClientId)
};

struct TelvoAdjustDeviceTracking {
    static constexpr TelvoType Type{
        "associate.adjust_device_tracking", "1.0.3", {"attribute", "adjust_device_tracking"}};
    using EDeviceIdType = TelvoAppsflyerDeviceTracking::EDeviceIdType;
    std::optional<QString> Adid;
    std::optional<QString> DeviceId;
    std::optional<EDeviceIdType> DeviceIdType;
    std::optional<QString> OsVersion;
    std::optional<QString> Platform;
    std::optional<QString> DeviceModel;
    std::optional<QString> AppVersion;
    std::optional<QString> SnId;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    std::optional<int64_t> ClientId;
    TELVO_FIELDS(value4, Adid, value1, DeviceId, family, DeviceIdType, kingdom, OsVersion, phylum, Platform, class,
                 DeviceModel, genus, AppVersion, overrideSnid, SnId, clientDeviceTs, ClientDeviceTs, clientId, ClientId)
};

struct TelvoWindowsLat {
    static constexpr TelvoType Type{"count.windows_lat", "1.0.0", {"counter", "count.windows_lat"}};
    TRACK_ENUM(EConsentSurface, InApp, "in_app", OutApp, "out_app")
    std::optional<QString> ConsentAuthStatus;
    std::optional<EConsentSurface> ConsentSurface;
    std::optional<QString> AppInstallTs;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    std::optional<int64_t> ClientId;
    TELVO_FIELDS(kingdom, ConsentAuthStatus, phylum, ConsentSurface, class, AppInstallTs, clientDeviceTs,
                 ClientDeviceTs, clientId, ClientId)
};

struct TelvoIosAdnetworkAttributionRegistration {
    static constexpr TelvoType Type{"count.ios_adnetwork_attribution_registration",
                                    "1.0.0",
                                    {"counter", "count.ios_adnetwork_attribution_registration"}};
    std::optional<QString> AppInstallTs;
    std::optional<int64_t> IosAdAttributionInstallCallCount;
    std::optional<int64_t> IosClientId;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    TELVO_FIELDS(class, AppInstallTs, value, IosAdAttributionInstallCallCount, clientId, IosClientId, clientDeviceTs,
                 ClientDeviceTs)
};

struct TelvoIosAppAdCv {
    static constexpr TelvoType Type{"count.ios_app_ad_cv", "1.0.1", {"counter", "count.ios_app_ad_cv"}};
    TRACK_ENUM(EIosCoarseValue, None, "none", Low, "low", Medium, "medium", High, "high")
    std::optional<EIosCoarseValue> IosCoarseValue;
    std::optional<QString> LockWindow;
    std::optional<QString> AppInstallTs;
    std::optional<QString> PostbackMetadata;
    std::optional<QString> PostbackWindow;
    std::optional<int64_t> IosFineValue;
    std::optional<int64_t> AppLoadId;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(kingdom, IosCoarseValue, phylum, LockWindow, class, AppInstallTs, genus, PostbackMetadata, attribute,
                 PostbackWindow, value, IosFineValue, appLoadId, AppLoadId, clientDeviceTs, ClientDeviceTs, clientId,
                 ClientId, playerId, PlayerId)
};

// What the player has said about being followed, when the question came and when the answer changed.
struct TelvoIosAttConsent {
    TRACK_ENUM(EAttAuthStatus, NotDetermined, "notDetermined", Authorized, "authorized", Denied, "denied", Restricted,
               "restricted")
    TRACK_ENUM(EAttSurface, InApp, "in_app", OutApp, "out_app")
    std::optional<EAttAuthStatus> AuthorizationStatus;
    std::optional<EAttSurface> Surface;
    std::optional<QString> AppInstallTs;
    std::optional<int64_t> ClientDeviceTs = TimeUtil::CurrentTimestamp();
    std::optional<int64_t> IosClientId;
    TELVO_FIELDS(kingdom, AuthorizationStatus, phylum, Surface, class, AppInstallTs, clientDeviceTs, ClientDeviceTs,
                 clientId, IosClientId)

    // By their words; the first member for one that is none of them.
    static EAttAuthStatus AuthStatusOf(const QString& word) { return TrackMembers::MemberOf<EAttAuthStatus>(word); }
    static EAttSurface SurfaceOf(const QString& word) { return TrackMembers::MemberOf<EAttSurface>(word); }
};

struct TelvoIosAttConsentCapture : TelvoIosAttConsent {
    static constexpr TelvoType Type{
        "count.ios_att_consent_capture", "1.0.0", {"counter", "count.ios_att_consent_capture"}};
};

struct TelvoIosAttConsentUpdate : TelvoIosAttConsent {
    static constexpr TelvoType Type{
        "count.ios_att_consent_update", "1.0.0", {"counter", "count.ios_att_consent_update"}};
};
