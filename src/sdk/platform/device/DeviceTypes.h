#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

// The words and records in which a device is described to the maker's services, which know their numbers.

NAMED_ENUM(TriState, False, True, Unknown)
NAMED_ENUM(FormFactor, Unknown, Tablet, Phone, Desktop, NoValue)
NAMED_ENUM(Platform, iOS, Android, Amazon, Windows, macOS, Web, Editor, Unknown, NoValue)
NAMED_ENUM(PowerMode, NoValue = -1, Unknown, PowerSaver, Balanced, HighPerformance)
NAMED_ENUM(BatteryChargingStatus, NoValue = -1, Unknown, Charging, Discharging)
NAMED_ENUM(GPUArchitecture, NoValue = -1, Unknown, CGA, EGA, VGA, SVGA, MDA, HGC, MCGA, A8514, XGA, LinearFrameBuffer,
           PC98)
NAMED_ENUM(GPUMemoryType, NoValue = -1, Unknown, VRAM, DRAM, SRAM, WRAM, EDORAM, BurstSynchronousDRAM,
           PipelinedBurstSRAM, CDRAM, RAM3D, SDRAM, SGRAM)
NAMED_ENUM(MemoryType, Unknown, Other, DRAM, SynchronousDRAM, CacheDRAM, EDO, EDRAM, VRAM, SRAM, RAM, ROM, Flash,
           EEPROM, FEPROM, EPROM, CDRAM, RAM3D, SDRAM, SGRAM, RDRAM, DDR, DDR2, DDR2FBDIMM, DDR3 = 24, FBD2, DDR4)
NAMED_ENUM(DeviceControllerType, Unknown, Touch, Mouse, Keyboard, GameController)

// The last digit is the platform, the hundreds are the severity.
NAMED_ENUM(ThermalState, Unknown = -200, Other = -100, NoValue = -1, AndroidNone = 101, AndroidLight = 201,
           AndroidModerate = 301, AndroidSevere = 601, AndroidCritical = 800, AndroidEmergency = 901,
           AndroidShutdown = 1001, iOSNominal = 102, iOSFair = 202, iOSSerious = 602, iOSCritical = 802,
           MacOSNominal = 103, MacOSFair = 203, MacOSSerious = 603, MacOSCritical = 803, WindowsSafe = 104,
           WindowsWarning = 404, WindowsCritical = 804, WindowsNonRecoverable = 1004)

// The kind of client, as the maker's services number it.
NAMED_ENUM(ClientId, Unknown = -1, Web = 1, iPhone = 2, AndroidPhone = 3, AndroidTablet = 13, Kindle = 24, iPad = 25,
           PC = 273, MAC = 274, ArmMAC = 275, DotNetCore = 348, WebGLFacebook = 438)

struct PhysicalMemoryInfo {
    QString RamManufacturerName;
    QString RamName;
    MemoryType RamType = MemoryType::Unknown;
    int64_t RamSize = 0;
    int64_t RamSpeed = 0;
};

struct DeviceStorageInfo {
    int64_t RemainingSizeInBytes = 0;
    int64_t TotalSizeInBytes = 0;
    bool IsExternalStorage = false;
};

struct DeviceControllerInfo {
    ::DeviceControllerType DeviceControllerType = ::DeviceControllerType::Unknown;
    QString DeviceControllerName;
    QString ApiMethod; // through which it was found
};

// In megabytes.
struct MemoryUtilizationInfo {
    int64_t TotalUsedMemory = 0; // by this process
    int64_t TotalReservedMemory = 0;
    int64_t SystemUsedMemory = 0; // by all
};
