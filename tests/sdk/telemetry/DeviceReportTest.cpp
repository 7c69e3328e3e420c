#include "sdk/core/storage/Preferences.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TrackAppLoadIdProvider.h"
#include "support/AnsweringClient.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

// Everything is another word or number, so that none can stand in the place of another one.
TEST(TrackAppLoadIds, ANewStartTellsAllThatIsKnownOfTheDevice) {
    const FrameClock clock;
    TimeUtil::Override(TimeUtil::TimestampToDateTime(1'700'000'000));
    Preferences preferences;
    DeviceInfo device(preferences, "okey", "1.0.0");
    device.DeviceUniqueIdentifier = "identifier";
    device.DeviceModel = "model";
    device.Manufacturer = "Maker";
    device.OperatingSystem = "system";
    device.OperatingSystemVersion = {12, 4};
    device.CPUArchitectureName = "architecture";
    device.CPUProcessorName = "processor";
    device.CPUManufacturerName = "processor's maker";
    device.CPUMaxClockSpeedInMhz = 2'400;
    device.CPUNumberOfLogicalCores = 8;
    device.DeviceMemoryMB = 6'000;
    device.PhysicalMemoryInfos = {{"first maker", "first", MemoryType::DDR4, 4'096, 3'200},
                                  {"second maker", "second", MemoryType::SynchronousDRAM, 2'048, 1'600}};
    device.DisplayCount = 2;
    device.VirtualScreenSize = {4'320, 2'400};
    device.MainDisplaySize = {1'080, 2'340};
    device.MainDisplayPhysicalSize = {3, 4};
    device.MainDisplayNotchFrame = {440, 5, 200, 60};
    device.MainDisplayDpi = 420;
    device.MainDisplayRefreshRate = 90;
    device.DeviceControllerInfos = {{DeviceControllerType::Keyboard, "keys", "by cable"},
                                    {DeviceControllerType::Touch, "glass", "by touch"},
                                    {DeviceControllerType::Keyboard, "more keys", "by air"}};
    device.GraphicsApiName = "vulkan";
    device.AudioDevices = {"speaker", "headphones"};
    device.AudioPrimaryInputDevice = "microphone";
    device.AudioPrimaryOutputDevice = "speaker";
    device.AudioPrimaryOutputChannels = "5";
    device.GPUArchitecture = GPUArchitecture::XGA;
    device.GPUMemoryType = GPUMemoryType::WRAM;
    device.GPUMemorySize = 512;
    device.GPUManufacturer = "painter's maker";
    device.GPUName = "painter";
    device.GPUDriverVersion = "7.1";
    device.GPUDriverList = "drivers";
    device.GraphicsApiVersion = "1.3";
    device.GraphicsApiFeatureLevel = "level";
    device.CarrierName = "carrier";
    device.GoogleAdvertisingId = "advertising";

    AnsweringClient client;
    TrackAppLoadIdProvider loads(preferences, client, device, "3.2.1");
    int64_t told = 0;
    const Lifetime lifetime;
    loads.AppLoadIdInitialized.Subscribe(lifetime, [&](int64_t id) { told = id; });
    TrackRecorder track;
    loads.InitializeAppLoadId(track, "OnAppStarted", true);
    TimeUtil::Override({});
    EXPECT_EQ(told, loads.CurrentAppLoadId(track));

    std::erase_if(track.records, [](const TrackRecord& record) { // what is left of both changes all the time
        return record.EventName == "count.client_memory" || record.EventName == "count.device_storage_profile";
    });
    EXPECT_EQ(track.TakeLines({{QString::number(told), "load"},
                               {QString::number(told - 1), "load for servers"},
                               {DeviceInfo::TimeZone(), "time zone"},
                               {DeviceInfo::PreferredLanguage().replace('-', '_'), "language"}}),
              R"(
count.cold_app_load_id 1.0.0 "clientDeviceTs":1700000000,"counter":"cold_app_load_id","kingdom":"OnAppStarted",
   "value":load
count.server_load_id 1.0.0 "clientDeviceTs":1700000000,"counter":"server_load_id","value":load for servers
count.package_version 1.0.1 "class":"csharp","clientDeviceTs":1700000000,"counter":"count.package_version",
   "family":"qem","genus":"track","phylum":"2024.1.0"
count.client_build_version 1.0.0 "clientDeviceTs":1700000000,"counter":"client_build_version","kingdom":"3.2.1"
count.client_os_version 1.0.2 "clientDeviceTs":1700000000,"counter":"client_os_version","kingdom":"system",
   "phylum":"12.4"
count.client_platform 1.0.0 "clientDeviceTs":1700000000,"counter":"client_platform","kingdom":"android"
count.device_id 1.0.0 "clientDeviceTs":1700000000,"counter":"device_id","kingdom":"identifier"
count.client_make 1.0.0 "clientDeviceTs":1700000000,"counter":"client_make","kingdom":"maker"
count.client_model_version 1.0.0 "clientDeviceTs":1700000000,"counter":"client_model_version","kingdom":"model"
count.client_network_carrier 1.0.0 "clientDeviceTs":1700000000,"counter":"client_network_carrier",
   "kingdom":"carrier"
count.client_network_connection 1.0.0 "clientDeviceTs":1700000000,"counter":"client_network_connection",
   "kingdom":"Unknown"
count.cold_app_load_counter 1.0.0 "clientDeviceTs":1700000000,"counter":"cold_app_load_counter","value":1
count.device_memory_capacity_bytes 1.0.0 "clientDeviceTs":1700000000,"counter":"device_memory_capacity_bytes",
   "kingdom":"6000"
count.time_zone 1.0.0 "clientDeviceTs":1700000000,"counter":"time_zone","kingdom":"time zone"
count.device_locale 1.0.0 "clientDeviceTs":1700000000,"counter":"locale","kingdom":"language",
   "phylum":"device_platform_lang"
count.device_cpu_profile 1.0.0 "attribute":"processor's maker","class":"2400","clientDeviceTs":1700000000,
   "counter":"device_cpu_profile","genus":"processor","kingdom":"architecture","value":8
count.device_ram_profile 1.0.0 "attribute":"first maker","class":"4096","clientDeviceTs":1700000000,
   "counter":"device_ram_profile","family":"3200","genus":"first","kingdom":"ddr4","value":1
count.device_ram_profile 1.0.0 "attribute":"second maker","class":"2048","clientDeviceTs":1700000000,
   "counter":"device_ram_profile","family":"1600","genus":"second","kingdom":"synchronous","value":2
count.device_display 1.0.0 "attribute":"2","class":"440_5_200_60","clientDeviceTs":1700000000,
   "counter":"device_display","family":"5.0","genus":"420","kingdom":"1080x2340","phylum":"4320x2400","value":90
count.client_model 1.0.0 "clientDeviceTs":1700000000,"counter":"client_model","kingdom":"model"
count.device_gpu_profile 1.0.0 "attribute":"painter's maker","class":"wram","clientDeviceTs":1700000000,
   "counter":"device_gpu_profile","genus":"painter","kingdom":"xga","value":512
count.device_gpu_driver 1.0.0 "attribute":"painter's maker","clientDeviceTs":1700000000,
   "counter":"device_gpu_driver","genus":"drivers","kingdom":"7.1"
count.device_graphics_api 1.0.0 "attribute":"vulkan","clientDeviceTs":1700000000,"counter":"device_graphics_api",
   "genus":"level","kingdom":"1.3"
count.device_controller 1.0.0 "attribute":"touch","clientDeviceTs":1700000000,"counter":"device_controller",
   "genus":"glass","phylum":"by touch"
count.device_controller 1.0.0 "attribute":"keyboard","clientDeviceTs":1700000000,"counter":"device_controller",
   "genus":"keys_more keys","phylum":"by cable_by air"
count.device_audio 1.0.0 "class":"5","clientDeviceTs":1700000000,"counter":"device_audio","genus":"speaker,
    headphones","kingdom":"speaker","phylum":"microphone"
count.google_aid 1.0.0 "clientDeviceTs":1700000000,"counter":"google_aid","kingdom":"advertising"
demographic.player_demographics 1.0.0 "channel":"5000_appLoadId-metadata_internal","clientDeviceTs":1700000000
)");
}
