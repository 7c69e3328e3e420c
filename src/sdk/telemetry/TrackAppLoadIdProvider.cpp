/*
 * Makes the id that ties together the reports of one run of the application, and renews it on
 * request. The first call that needs an id creates the cold one, stores it, tells the client and
 * the listeners, and then describes the device in a long series of reports. A refresh makes a new
 * current id, while the cold one stays for the life of the object. Each id also has an even form,
 * the server load id, which goes to the client. The preferences carry the last cold id, a launch
 * counter and the mark of an unaccepted refresh.
 */
#include "sdk/telemetry/TrackAppLoadIdProvider.h"

#include "sdk/core/Guard.h"
#include "sdk/telemetry/TelvoDeviceEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

#include <QUuid>
#include <QtEndian>

#include <cmath>
#include <limits>

namespace {

// These names are where existing installations keep their values; under another name the last id
// and the count would start afresh.
constexpr auto coldIdKey = "Corvane_QEM_Services_Track_cold_app_load_id";
constexpr auto coldCounterKey = "Corvane_QEM_Services_Track_cold_app_load_id_counter";
constexpr auto warmIdKey = "Corvane_QEM_Services_Track_warm_app_load_id"; // until its report was accepted
constexpr auto installKey = "Corvane_QEM_Services_Track_install_app_load_timestamp_seconds"; // in milliseconds

constexpr auto packageVersion = "2024.1.0";

QString Size(const QSizeF& size) { return QString("%1x%2").arg(size.width()).arg(size.height()); }

// Gives "x_y_width_height" with the fractions cut off, so a frame at 100.7, 0 of 200.5 by 30
// becomes "100_0_200_30". A frame without an area means that there is no notch.
QString Notch(const QRectF& frame) {
    if (frame.width() <= 0 || frame.height() <= 0)
        return "no_notch";
    const auto whole = [](double number) { return QString::number(static_cast<int64_t>(number)); };
    return QStringList{whole(frame.x()), whole(frame.y()), whole(frame.width()), whole(frame.height())}.join('_');
}

// DeviceInfo may answer with its placeholder for an unknown value, which is not empty; both cases
// have to be ruled out before a report.
bool IsKnown(const QString& text) { return !text.isEmpty() && text != DeviceInfo::UnknownValue; }

// Cuts off a fraction instead of rounding: 59.9 becomes "59".
template <class Number> QString Text(Number number) { return QString::number(static_cast<int64_t>(number)); }

// The two lists differ in their order and in their names.
TelvoDeviceRamProfile::EArchitecture ArchitectureOf(MemoryType type) {
    using To = TelvoDeviceRamProfile::EArchitecture;
    // A pair for each type, since a cast between the two would give the wrong word. A new
    // MemoryType needs an entry here or is reported as unknown.
    static const std::map<MemoryType, To> architectures{{MemoryType::Other, To::Other},
                                                        {MemoryType::DRAM, To::Dram},
                                                        {MemoryType::SynchronousDRAM, To::Synchronous},
                                                        {MemoryType::CacheDRAM, To::Cache},
                                                        {MemoryType::EDO, To::Edo},
                                                        {MemoryType::EDRAM, To::Edram},
                                                        {MemoryType::VRAM, To::Vram},
                                                        {MemoryType::SRAM, To::Sram},
                                                        {MemoryType::RAM, To::Ram},
                                                        {MemoryType::ROM, To::Rom},
                                                        {MemoryType::Flash, To::Flash},
                                                        {MemoryType::EEPROM, To::Eeprom},
                                                        {MemoryType::FEPROM, To::Feprom},
                                                        {MemoryType::EPROM, To::Eprom},
                                                        {MemoryType::CDRAM, To::Cdram},
                                                        {MemoryType::RAM3D, To::Ram3d},
                                                        {MemoryType::SDRAM, To::Sdram},
                                                        {MemoryType::SGRAM, To::Sgram},
                                                        {MemoryType::RDRAM, To::Rdram},
                                                        {MemoryType::DDR, To::Ddr},
                                                        {MemoryType::DDR2, To::Ddr2},
                                                        {MemoryType::DDR2FBDIMM, To::Ddr2FbDimm},
                                                        {MemoryType::DDR3, To::Ddr3},
                                                        {MemoryType::FBD2, To::Fbd2},
                                                        {MemoryType::DDR4, To::Ddr4}};
    const auto found = architectures.find(type);
    return found == architectures.end() ? To::Unknown : found->second;
}

} // namespace

TrackAppLoadIdProvider::TrackAppLoadIdProvider(Preferences& preferences, ServiceClientBase& client,
                                               const DeviceInfo& device, const QString& appVersion, bool isForServer)
    : _preferences(preferences),
      _client(client),
      _device(device),
      _appVersion(appVersion),
      _isForServer(isForServer) {
    // Written once, by the first client run, and left alone by later ones, so it keeps the time of
    // the first start. A server has no installation to date and writes nothing.
    if (!isForServer && !_preferences.HasKey(installKey)) {
        _preferences.Set(installKey, TimeUtil::CurrentMilliseconds());
        _preferences.SaveSoon();
    }
}

// Takes the last eight bytes of a random UUID as a number. The lowest bit tells the kinds apart: a
// client's id is odd, a server's even. An odd id is also never zero.
int64_t TrackAppLoadIdProvider::NewId(bool isForServer) {
    const QByteArray random = QUuid::createUuid().toRfc4122();
    const int64_t id = qFromBigEndian<qint64>(random.constData() + 8) | 1;
    return isForServer ? ServerLoadId(id) : id;
}

// Clears the lowest bit, so 7 becomes 6 and -5 becomes -6. An id that is even already comes back
// unchanged, which lets a server's id pass through again without harm.
int64_t TrackAppLoadIdProvider::ServerLoadId(int64_t id) {
    const int64_t even = id & ~int64_t{1};
    // The smallest 64-bit number is left out, as it has no positive counterpart; adding 2 keeps
    // the result even.
    return even == std::numeric_limits<int64_t>::min() ? even + 2 : even;
}

// The first call has the side effect of logging the whole description of the device. Later ones
// just return the id of the last refresh, or the cold one if there was none.
int64_t TrackAppLoadIdProvider::CurrentAppLoadId(TrackServiceBase& track) {
    InitializeAppLoadId(track, "CurrentAppLoadId", false);
    return *_current;
}

// Unlike the current id, this one does not change with a refresh.
int64_t TrackAppLoadIdProvider::ColdAppLoadId(TrackServiceBase& track) {
    InitializeAppLoadId(track, "ColdAppLoadId", false);
    return *_cold;
}

// The id is set before anything is reported under it: each report asks for it.
void TrackAppLoadIdProvider::InitializeAppLoadId(TrackServiceBase& track, const QString& action, bool isOfAnalytics) {
    // Also ends the recursion: the reports below ask for the id while this method is still
    // running, and by then it is set.
    if (_cold)
        return;
    _cold = _current = NewId(_isForServer);
    // The client gets the even form even when the id itself is odd.
    _client.SetXtAppLoadId(ServerLoadId(*_cold));
    // Has to be read before the next line overwrites it. On a first launch there is no earlier id,
    // and the new one takes its place.
    const int64_t lastColdId = _preferences.GetLong(coldIdKey, *_cold);
    _preferences.Set(coldIdKey, *_cold);
    // Raised before Describe, which reads it back for its report.
    _preferences.Set(coldCounterKey, _preferences.GetLong(coldCounterKey) + 1);
    // A refresh left open by an earlier run does not count in this one.
    _preferences.DeleteKey(warmIdKey);
    _preferences.SaveSoon();
    // Listeners hear of the id before the device is described, and can ask for it at once.
    AppLoadIdInitialized.Raise(*_cold);
    // Comes last, so that the id, the preferences and the listeners are done with whatever happens
    // to the description.
    Guarded("The device could not be described", [&] { Describe(track, {action, isOfAnalytics}, lastColdId); });
}

// Begins a new warm load: announces it, switches the id and reports again under the new one. If no
// id exists yet, the cold one is made and described first, so a first call logs both kinds of
// load.
void TrackAppLoadIdProvider::RefreshAppLoadId(TrackServiceBase& track, const QString& action, bool isOfAnalytics) {
    InitializeAppLoadId(track, "OnRefreshAppLoadId", isOfAnalytics);
    // Built after the initialization, because it copies the cold id, which would be empty before.
    const TelvoWarmAppLoadId announcement{.Action = {action, isOfAnalytics}, .WarmAppLoadId = _cold};
    // The key is there if a report of the previous refresh in this run failed.
    const bool isLastOneOpen = _preferences.HasKey(warmIdKey);
    // The old id gets one more announcement when its own was not accepted, or when a session is
    // renewed. The result is not looked at.
    if (isLastOneOpen || action == "OnRenewSession")
        track.Log(announcement); // still under the id before
    _current = NewId(_isForServer);
    _client.SetXtAppLoadId(ServerLoadId(*_current));
    // The braces evaluate from left to right, so the reports go out in this order, and a failed
    // one does not hold back the next. The counter is raised first: the first refresh reports 1.
    const std::array reports{track.Log(announcement),
                             track.Log(TelvoServerLoadId{.ServerLoadId = ServerLoadId(*_current)}),
                             track.Log(TelvoWarmAppLoadCounter{.WarmAppLoadCounter = ++_refreshes})};
    // One failure among the three is enough to keep the refresh open.
    const bool isOpen = !std::ranges::all_of(reports, &TrackResult::IsSuccessful);
    // The next refresh asks only whether the key exists. After a failure it is set to the new id;
    // after a success it is removed, if there was one.
    if (isOpen)
        _preferences.Set(warmIdKey, *_current);
    else if (isLastOneOpen)
        _preferences.DeleteKey(warmIdKey);
    // With neither a failure now nor one before, the preferences have not changed and need no
    // saving.
    if (isOpen || isLastOneOpen)
        _preferences.SaveSoon();
    // Raised after the reports, whereas the event for the cold id comes before them.
    AppLoadIdRefreshed.Raise(*_current);
}

// Takes the earlier cold id as an argument, because the stored one is already that of this run.
void TrackAppLoadIdProvider::Describe(TrackServiceBase& track, const TelvoLoadAction& action,
                                      int64_t lastColdId) const {
    track.Log(TelvoColdAppLoadId{.Action = action, .ColdAppLoadId = lastColdId});
    track.Log(TelvoServerLoadId{.ServerLoadId = ServerLoadId(*_cold)});
    track.Log(TelvoPackageVersion{.SdkType = TelvoPackageVersion::ESdkType::Qem,
                                  .PackageVersion = packageVersion,
                                  .Language = "csharp", // the service groups by it
                                  .PackageName = "track"});
    track.Log(TelvoClientBuildVersion{.ClientBuildVersion = _appVersion});
    // Without a version there would be just an empty text to send, so the report is left out.
    if (!_device.OperatingSystemVersion.isNull())
        track.Log(TelvoClientOsVersion{.ClientOs = _device.OperatingSystem,
                                       .ClientOsVersion = _device.OperatingSystemVersion.toString()});
    track.Log(TelvoClientPlatform{.ClientPlatform = NameOf(_device.Platform).toLower()});
    track.Log(TelvoDeviceId{.DeviceId = _device.DeviceUniqueIdentifier});
    track.Log(TelvoClientMake{.ClientMake = _device.Manufacturer.toLower()});
    track.Log(TelvoClientModelVersion{.ClientModelVersion = _device.DeviceModel});
    track.Log(TelvoClientNetworkCarrier{.ClientNetworkCarrier = _device.CarrierName});
    track.Log(TelvoClientNetworkConnection{.ClientNetworkConnection = DeviceInfo::ConnectionType()});
    track.Log(TelvoColdAppLoadCounter{.ColdAppLoadCounter = _preferences.GetLong(coldCounterKey)});
    track.Log(TelvoDeviceMemoryCapacityBytes{.DeviceMemoryCapacityBytes = Text(_device.DeviceMemoryMB)});
    if (IsKnown(DeviceInfo::TimeZone()))
        track.Log(TelvoTimeZone{.TimeZone = DeviceInfo::TimeZone()});
    // The language goes out with an underscore: "en-US" becomes "en_US".
    if (IsKnown(DeviceInfo::PreferredLanguage()))
        track.Log(TelvoDeviceLocale{.DeviceLang = DeviceInfo::PreferredLanguage().replace('-', '_')});
    DescribeHardware(track);
    track.Log(TelvoGoogleAid{.GoogleAid = _device.GoogleAdvertisingId});
    // The location keeps its default, so the channel is the app id followed by
    // "_appLoadId-metadata_internal", or nothing if the settings have no app id.
    track.Log(TelvoPlayerDemographics{.SourceAppId = _client.Settings().CorvaneAppId,
                                      .SurfaceLocation = "appLoadId-metadata"});
}

void TrackAppLoadIdProvider::DescribeHardware(TrackServiceBase& track) const {
    track.Log(TelvoDeviceCpuProfile{.Architecture = _device.CPUArchitectureName,
                                    .Brand = _device.CPUManufacturerName,
                                    .MaxClockSpeedMegaHertz = Text(_device.CPUMaxClockSpeedInMhz),
                                    .Name = _device.CPUProcessorName,
                                    .NumberLogicalProcessors = _device.CPUNumberOfLogicalCores});
    // Raised before use, so the first module is 1. It is set back to zero for the storages below.
    int64_t position = 0;
    for (const PhysicalMemoryInfo& memory : _device.PhysicalMemoryInfos)
        track.Log(TelvoDeviceRamProfile{.Architecture = ArchitectureOf(memory.RamType),
                                        .Brand = memory.RamManufacturerName,
                                        .CapacityBytes = Text(memory.RamSize),
                                        .Speed = Text(memory.RamSpeed),
                                        .Name = memory.RamName,
                                        .RelativePosition = ++position});
    // The diagonal of these two sides, to one decimal, is what ScreenSizePixels receives: 12 by 9
    // gives "15.0".
    const QSizeF inches = _device.MainDisplayPhysicalSize;
    track.Log(
        TelvoDeviceDisplay{.PixelsPrimaryDisplay = Size(_device.MainDisplaySize),
                           .VirtualScreenDimensionsPixels = Size(_device.VirtualScreenSize),
                           .NotchSizePixels = Notch(_device.MainDisplayNotchFrame),
                           .ScreenSizePixels = QString::number(std::hypot(inches.width(), inches.height()), 'f', 1),
                           .ScreenDensityPPI = Text(_device.MainDisplayDpi),
                           .DisplayCount = Text(_device.DisplayCount),
                           .RefreshRateHertz = _device.MainDisplayRefreshRate});
    track.Log(TelvoClientMemory{.ClientMemory = Text(DeviceInfo::RemainingMemoryMB())});
    // An empty model is replaced by the placeholder here, while TelvoClientModelVersion above
    // sends it as it is.
    track.Log(
        TelvoClientModel{.Model = _device.DeviceModel.isEmpty() ? DeviceInfo::UnknownValue : _device.DeviceModel});
    // The numbers are the same; one without a member is the first one, "unknown".
    track.Log(TelvoDeviceGpuProfile{
        .Architecture = static_cast<TelvoDeviceGpuProfile::EArchitecture>(_device.GPUArchitecture),
        .VideoMemoryType = static_cast<TelvoDeviceGpuProfile::EVideoMemoryType>(_device.GPUMemoryType),
        .Brand = _device.GPUManufacturer,
        .Name = _device.GPUName,
        .VideoRamBytes = _device.GPUMemorySize});
    track.Log(TelvoDeviceGpuDriver{.DriverVersion = _device.GPUDriverVersion,
                                   .Brand = _device.GPUManufacturer,
                                   .DisplayDrivers = _device.GPUDriverList});
    track.Log(TelvoDeviceGraphicsApi{.DriverVersionNumber = _device.GraphicsApiVersion,
                                     .GraphicsApiName = _device.GraphicsApiName,
                                     .FeatureLevel = _device.GraphicsApiFeatureLevel});
    DescribeControllers(track);
    // The primary devices and the channels are sent along with the list, and not at all when the
    // list is empty.
    if (!_device.AudioDevices.isEmpty())
        track.Log(TelvoDeviceAudio{.PrimaryOutputDevice = _device.AudioPrimaryOutputDevice,
                                   .PrimaryInputDevice = _device.AudioPrimaryInputDevice,
                                   .AudioChannel = _device.AudioPrimaryOutputChannels,
                                   .DeviceList = _device.AudioDevices.join(", ")});
    // Asked for once, so that the count and the positions in the reports come from the same list.
    const std::vector<DeviceStorageInfo> storages = DeviceInfo::DeviceStorageInfos();
    position = 0;
    // Each report carries the total in Attribute and its own place in Value: of two storages, the
    // first sends "2" and 1, the second "2" and 2.
    for (const DeviceStorageInfo& storage : storages)
        track.Log(TelvoDeviceStorageProfile{
            .InternalOrExternal = storage.IsExternalStorage ? TelvoDeviceStorageProfile::EInternalOrExternal::External
                                                            : TelvoDeviceStorageProfile::EInternalOrExternal::Internal,
            .RemainingSizeBytes = Text(storage.RemainingSizeInBytes),
            .TotalSizeBytes = Text(storage.TotalSizeInBytes),
            .Attribute = Text(storages.size()),
            .Value = ++position});
}

// Sends at most one report for each category, with the controllers of that kind joined into one
// text. Two pads named A and B give a single report with "A_B".
void TrackAppLoadIdProvider::DescribeControllers(TrackServiceBase& track) const {
    using Category = TelvoDeviceController::EControllerCategory;
    // Sets the order of the reports and translates the types. A controller whose type is not
    // listed is not reported.
    static constexpr std::array categories{std::pair(DeviceControllerType::Unknown, Category::Other),
                                           std::pair(DeviceControllerType::Touch, Category::Touch),
                                           std::pair(DeviceControllerType::Mouse, Category::Mouse),
                                           std::pair(DeviceControllerType::Keyboard, Category::Keyboard),
                                           std::pair(DeviceControllerType::GameController, Category::Controller)};
    for (const auto& [type, category] : categories) {
        QStringList names;
        QStringList methods;
        for (const DeviceControllerInfo& controller : _device.DeviceControllerInfos) {
            if (controller.DeviceControllerType != type)
                continue;
            names += controller.DeviceControllerName;
            methods += controller.ApiMethod;
        }
        // An empty method would leave a stray underscore in the joined text, and several
        // controllers often share one method. The names are not thinned out like this, so two
        // equal pads appear twice.
        methods.removeAll({});
        methods.removeDuplicates();
        // A category without controllers is skipped. If there are controllers but no known method,
        // ApiMethod stays unset instead of being sent as an empty text.
        if (!names.isEmpty())
            track.Log(
                TelvoDeviceController{.ControllerCategory = category,
                                      .ApiMethod = methods.isEmpty() ? std::nullopt : std::optional(methods.join('_')),
                                      .ControllerName = names.join('_')});
    }
}
