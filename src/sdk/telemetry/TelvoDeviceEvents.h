#pragma once

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TrackReport.h"

// Typed events about the device and the loads of the game:
//
//     telemetry.Log(TelvoClientMake{.ClientMake = device.Manufacturer});
//
// An absent text is left out, an empty one is not always. `AppLoadId` is that of now unless it is told.

struct TelvoClientBuildVersion {
    static constexpr TelvoType Type{"count.client_build_version", "1.0.0", {"counter", "client_build_version"}};
    std::optional<QString> ClientBuildVersion;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientBuildVersion, appLoadId, AppLoadId)
};

struct TelvoClientMake {
    static constexpr TelvoType Type{"count.client_make", "1.0.0", {"counter", "client_make"}};
    std::optional<QString> ClientMake;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientMake, appLoadId, AppLoadId)
};

struct TelvoClientMemory {
    static constexpr TelvoType Type{"count.client_memory", "1.0.0", {"counter", "client_memory"}};
    std::optional<QString> ClientMemory;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientMemory, appLoadId, AppLoadId)
};

struct TelvoClientModel {
    static constexpr TelvoType Type{"count.client_model", "1.0.0", {"counter", "client_model"}};
    std::optional<QString> Model;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Model, appLoadId, AppLoadId)
};

struct TelvoClientModelVersion {
    static constexpr TelvoType Type{"count.client_model_version", "1.0.0", {"counter", "client_model_version"}};
    std::optional<QString> ClientModelVersion;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientModelVersion, appLoadId, AppLoadId)
};

struct TelvoClientNetworkCarrier {
    static constexpr TelvoType Type{"count.client_network_carrier", "1.0.0", {"counter", "client_network_carrier"}};
    std::optional<QString> ClientNetworkCarrier;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientNetworkCarrier, appLoadId, AppLoadId)
};

struct TelvoClientNetworkConnection {
    static constexpr TelvoType Type{
        "count.client_network_connection", "1.0.0", {"counter", "client_network_connection"}};
    std::optional<QString> ClientNetworkConnection;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientNetworkConnection, appLoadId, AppLoadId)
};

struct TelvoClientOperationMode {
    static constexpr TelvoType Type{"count.client_operation_mode", "1.0.0", {"counter", "count.client_operation_mode"}};
    std::optional<QString> Mode;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Mode, appLoadId, AppLoadId)
};

struct TelvoClientOsVersion {
    static constexpr TelvoType Type{"count.client_os_version", "1.0.2", {"counter", "client_os_version"}};
    std::optional<QString> ClientOs;
    std::optional<QString> ClientOsVersion;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientOs, phylum, ClientOsVersion, appLoadId, AppLoadId)
};

struct TelvoClientPlatform {
    static constexpr TelvoType Type{"count.client_platform", "1.0.0", {"counter", "client_platform"}};
    std::optional<QString> ClientPlatform;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, ClientPlatform, appLoadId, AppLoadId)
};

struct TelvoColdAppLoadCounter {
    static constexpr TelvoType Type{"count.cold_app_load_counter", "1.0.0", {"counter", "cold_app_load_counter"}};
    std::optional<int64_t> ColdAppLoadCounter;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(value, ColdAppLoadCounter, appLoadId, AppLoadId)
};

// Why a load began. Its place tells whether the analytics engine asked for it.
struct TelvoLoadAction {
    QString Action;
    bool IsOfAnalytics = false;

    void Fields(TrackMembers& visit) const { visit(IsOfAnalytics ? "kingdom" : "phylum", OrNull{Action}); }
};

struct TelvoColdAppLoadId {
    static constexpr TelvoType Type{"count.cold_app_load_id", "1.0.0", {"counter", "cold_app_load_id"}};
    TelvoLoadAction Action;
    std::optional<int64_t> ColdAppLoadId;
    std::optional<int64_t> AppLoadId;
    void Fields(TrackMembers& visit) const {
        Action.Fields(visit);
        visit("value", ColdAppLoadId);
        visit("appLoadId", AppLoadId);
    }
};

struct TelvoWarmAppLoadId {
    static constexpr TelvoType Type{"count.warm_app_load_id", "1.0.0", {"counter", "warm_app_load_id"}};
    TelvoLoadAction Action;
    std::optional<int64_t> WarmAppLoadId;
    std::optional<int64_t> AppLoadId;
    void Fields(TrackMembers& visit) const {
        Action.Fields(visit);
        visit("value", WarmAppLoadId);
        visit("appLoadId", AppLoadId);
    }
};

struct TelvoWarmAppLoadCounter {
    static constexpr TelvoType Type{"count.warm_app_load_counter", "1.0.0", {"counter", "warm_app_load_counter"}};
    std::optional<int64_t> WarmAppLoadCounter;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(value, WarmAppLoadCounter, appLoadId, AppLoadId)
};

struct TelvoServerLoadId {
    static constexpr TelvoType Type{"count.server_load_id", "1.0.0", {"counter", "server_load_id"}};
    std::optional<int64_t> ServerLoadId;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(value, ServerLoadId, appLoadId, AppLoadId)
};

struct TelvoPackageVersion {
    static constexpr TelvoType Type{"count.package_version", "1.0.1", {"counter", "count.package_version"}};
    TRACK_ENUM(ESdkType, Qem, "qem", Sdk3p, "sdk_3p")
    std::optional<ESdkType> SdkType;
    std::optional<QString> PackageVersion;
    std::optional<QString> Language;
    std::optional<QString> PackageName;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(family, SdkType, phylum, PackageVersion, class, Language, genus, PackageName, appLoadId, AppLoadId)
};

struct TelvoTimeZone {
    static constexpr TelvoType Type{"count.time_zone", "1.0.0", {"counter", "time_zone"}};
    std::optional<QString> TimeZone;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, TimeZone, appLoadId, AppLoadId)
};

struct TelvoDeviceAudio {
    static constexpr TelvoType Type{"count.device_audio", "1.0.0", {"counter", "device_audio"}};
    std::optional<QString> PrimaryOutputDevice;
    std::optional<QString> PrimaryInputDevice;
    std::optional<QString> AudioChannel;
    std::optional<QString> DeviceList;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, PrimaryOutputDevice, phylum, PrimaryInputDevice, class, AudioChannel, genus, DeviceList,
                 appLoadId, AppLoadId)
};

struct TelvoDeviceController {
    static constexpr TelvoType Type{"count.device_controller", "1.0.0", {"counter", "device_controller"}};
    TRACK_ENUM(EControllerCategory, Touch, "touch", Mouse, "mouse", Keyboard, "keyboard", Controller, "controller",
               Other, "other")
    std::optional<EControllerCategory> ControllerCategory;
    std::optional<QString> ApiMethod;
    std::optional<QString> ControllerName;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(attribute, ControllerCategory, phylum, ApiMethod, genus, ControllerName, appLoadId, AppLoadId)
};

struct TelvoDeviceCpuProfile {
    static constexpr TelvoType Type{"count.device_cpu_profile", "1.0.0", {"counter", "device_cpu_profile"}};
    std::optional<QString> Architecture;
    std::optional<QString> Brand;
    std::optional<QString> MaxClockSpeedMegaHertz;
    std::optional<QString> Name;
    std::optional<int64_t> NumberLogicalProcessors;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Architecture, attribute, Brand, class, MaxClockSpeedMegaHertz, genus, Name, value,
                 NumberLogicalProcessors, appLoadId, AppLoadId)
};

struct TelvoDeviceDisplay {
    static constexpr TelvoType Type{"count.device_display", "1.0.0", {"counter", "device_display"}};
    std::optional<QString> PixelsPrimaryDisplay;
    std::optional<QString> VirtualScreenDimensionsPixels;
    std::optional<QString> NotchSizePixels;
    std::optional<QString> ScreenSizePixels;
    std::optional<QString> ScreenDensityPPI;
    std::optional<QString> DisplayCount;
    std::optional<int64_t> RefreshRateHertz;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, PixelsPrimaryDisplay, phylum, VirtualScreenDimensionsPixels, class, NotchSizePixels, family,
                 ScreenSizePixels, genus, ScreenDensityPPI, attribute, DisplayCount, value, RefreshRateHertz, appLoadId,
                 AppLoadId)
};

struct TelvoDeviceGpuDriver {
    static constexpr TelvoType Type{"count.device_gpu_driver", "1.0.0", {"counter", "device_gpu_driver"}};
    std::optional<QString> DriverVersion;
    std::optional<QString> Brand;
    std::optional<QString> DisplayDrivers;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, DriverVersion, attribute, Brand, genus, DisplayDrivers, appLoadId, AppLoadId)
};

struct TelvoDeviceGpuProfile {
    static constexpr TelvoType Type{"count.device_gpu_profile", "1.0.0", {"counter", "device_gpu_profile"}};
    TRACK_ENUM(EArchitecture, Unknown, "unknown", Cga, "cga", Ega, "ega", Vga, "vga", Svga, "svga", Mda, "mda", Hgc,
               "hgc", Mcga, "mcga", A8514, "a_8514", Xga, "xga", LinearFrameBuffer, "linear_frame_buffer", Pc98,
               "pc_98")
    TRACK_ENUM(EVideoMemoryType, Unknown, "unknown", Vram, "vram", Dram, "dram", Sram, "sram", Wram, "wram", EdoRam,
               "edo_ram", BurstSynchronousDram, "burst_synchronous_dram", PipelinedBurstSram, "pipelined_burst_sram",
               Cdram, "cdram", Ram3d, "ram_3d", Sdram, "sdram", Sgram, "sgram")
    std::optional<EArchitecture> Architecture;
    std::optional<EVideoMemoryType> VideoMemoryType;
    std::optional<QString> Brand;
    std::optional<QString> Name;
    std::optional<int64_t> VideoRamBytes;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Architecture, class, VideoMemoryType, attribute, Brand, genus, Name, value, VideoRamBytes,
                 appLoadId, AppLoadId)
};

struct TelvoDeviceGraphicsApi {
    static constexpr TelvoType Type{"count.device_graphics_api", "1.0.0", {"counter", "device_graphics_api"}};
    std::optional<QString> DriverVersionNumber;
    std::optional<QString> GraphicsApiName;
    std::optional<QString> FeatureLevel;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, DriverVersionNumber, attribute, GraphicsApiName, genus, FeatureLevel, appLoadId, AppLoadId)
};

struct TelvoDeviceId {
    static constexpr TelvoType Type{"count.device_id", "1.0.0", {"counter", "device_id"}};
    std::optional<QString> DeviceId;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, DeviceId, appLoadId, AppLoadId)
};

struct TelvoDeviceLocale {
    static constexpr TelvoType Type{
        "count.device_locale", "1.0.0", {"counter", "locale"}, {"phylum", "device_platform_lang"}};
    std::optional<QString> DeviceLang;
    TELVO_FIELDS(kingdom, DeviceLang)
};

struct TelvoDeviceMemoryCapacityBytes {
    static constexpr TelvoType Type{
        "count.device_memory_capacity_bytes", "1.0.0", {"counter", "device_memory_capacity_bytes"}};
    std::optional<QString> DeviceMemoryCapacityBytes;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, DeviceMemoryCapacityBytes, appLoadId, AppLoadId)
};

struct TelvoDeviceRamProfile {
    static constexpr TelvoType Type{"count.device_ram_profile", "1.0.0", {"counter", "device_ram_profile"}};
    TRACK_ENUM(EArchitecture, Ram3d, "ram_3d", Cache, "cache", Cdram, "cdram", Ddr, "ddr", Ddr2, "ddr2", Ddr2FbDimm,
               "ddr2_fb_dimm", Ddr3, "ddr3", Ddr4, "ddr4", Dram, "dram", Edo, "edo", Edram, "edram", Eeprom, "eeprom",
               Eprom, "eprom", Fbd2, "fbd2", Feprom, "feprom", Flash, "flash", Other, "other", Ram, "ram", Rdram,
               "rdram", Rom, "rom", Sdram, "sdram", Sgram, "sgram", Sram, "sram", Synchronous, "synchronous", Unknown,
               "unknown", Vram, "vram")
    std::optional<EArchitecture> Architecture;
    std::optional<QString> Brand;
    std::optional<QString> CapacityBytes;
    std::optional<QString> Speed;
    std::optional<QString> Name;
    std::optional<int64_t> RelativePosition;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Architecture, attribute, Brand, class, CapacityBytes, family, Speed, genus, Name, value,
                 RelativePosition, appLoadId, AppLoadId)
};

struct TelvoDeviceStorageProfile {
    static constexpr TelvoType Type{"count.device_storage_profile", "1.0.0", {"counter", "device_storage_profile"}};
    TRACK_ENUM(EInternalOrExternal, Internal, "internal", External, "external")
    std::optional<EInternalOrExternal> InternalOrExternal;
    std::optional<QString> RemainingSizeBytes;
    std::optional<QString> TotalSizeBytes;
    std::optional<QString> Brand;
    std::optional<QString> Attribute;
    std::optional<int64_t> Value;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, InternalOrExternal, phylum, RemainingSizeBytes, class, TotalSizeBytes, genus, Brand,
                 attribute, Attribute, value, Value, appLoadId, AppLoadId)
};

struct TelvoGoogleAid {
    static constexpr TelvoType Type{"count.google_aid", "1.0.0", {"counter", "google_aid"}};
    std::optional<QString> GoogleAid;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, GoogleAid, appLoadId, AppLoadId)
};

struct TelvoIdfa {
    static constexpr TelvoType Type{"count.idfa", "1.0.0", {"counter", "idfa"}};
    std::optional<QString> Idfa;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Idfa, appLoadId, AppLoadId)
};

struct TelvoIdfv {
    static constexpr TelvoType Type{"count.idfv", "1.0.0", {"counter", "idfv"}};
    std::optional<QString> Idfv;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, Idfv, appLoadId, AppLoadId)
};

struct TelvoWindowsAid {
    static constexpr TelvoType Type{"count.windows_aid", "1.0.1", {"counter", "windows_aid"}};
    std::optional<QString> WindowsAid;
    std::optional<QString> WindowsReferrer;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, WindowsAid, phylum, WindowsReferrer, appLoadId, AppLoadId)
};
