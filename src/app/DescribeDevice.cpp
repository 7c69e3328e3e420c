#include "app/DescribeDevice.h"

#include "sdk/platform/device/DeviceInfo.h"

#include <QAudioDevice>
#include <QGuiApplication>
#include <QInputDevice>
#include <QMediaDevices>
#include <QQuickWindow>
#include <QScreen>

#include <future>
#include <thread>

namespace {

constexpr auto longestLook = std::chrono::seconds(1);
constexpr auto inputSource = "engine-legacy"; // the word that the services know for input by the window

void DescribeDisplays(const QScreen& screen, DeviceInfo& device) {
    const double scale = screen.devicePixelRatio();
    device.DisplayCount = static_cast<int32_t>(QGuiApplication::screens().size());
    device.VirtualScreenSize = (QSizeF(screen.virtualSize()) * scale).toSize(); // Qt has rounded them before
    device.MainDisplaySize = (QSizeF(screen.size()) * scale).toSize();
    device.MainDisplayPhysicalSize = screen.physicalSize() / 25.4; // from millimetres
    device.MainDisplayDpi = screen.physicalDotsPerInch() * scale;
    device.MainDisplayRefreshRate = qRound(screen.refreshRate());
}

DeviceControllerType TypeOf(const QInputDevice& device) {
    switch (device.type()) {
    case QInputDevice::DeviceType::TouchScreen:
        return DeviceControllerType::Touch;
    case QInputDevice::DeviceType::Mouse:
    case QInputDevice::DeviceType::TouchPad:
        return DeviceControllerType::Mouse;
    case QInputDevice::DeviceType::Keyboard:
        return DeviceControllerType::Keyboard;
    default:
        return DeviceControllerType::Unknown;
    }
}

QString GraphicsApiName() {
    if (QQuickWindow::sceneGraphBackend() == "software")
        return DeviceInfo::UnknownValue;
    switch (QQuickWindow::graphicsApi()) {
    case QSGRendererInterface::OpenGL:
        return "open_gl";
    case QSGRendererInterface::Vulkan:
        return "vulkan";
    case QSGRendererInterface::Metal:
        return "metal";
    case QSGRendererInterface::Direct3D11:
        return "direct_3d";
    default:
        return DeviceInfo::UnknownValue;
    }
}

struct SoundDevices {
    QList<QAudioDevice> outputs = QMediaDevices::audioOutputs();
    QAudioDevice output = QMediaDevices::defaultAudioOutput();
    QAudioDevice input = QMediaDevices::defaultAudioInput();
};

// Whichever thread asks Qt first waits for the sound server, now and whenever that is started anew. It may hang.
void DescribeSound(DeviceInfo& device) {
    std::packaged_task<SoundDevices()> look([] { return SoundDevices(); });
    std::future<SoundDevices> found = look.get_future();
    std::thread(std::move(look)).detach();
    if (found.wait_for(longestLook) != std::future_status::ready)
        return;
    const SoundDevices sound = found.get();
    for (const QAudioDevice& output : sound.outputs)
        device.AudioDevices += output.description();
    if (!sound.output.isNull()) {
        device.AudioPrimaryOutputDevice = sound.output.description();
        device.AudioPrimaryOutputChannels = QString::number(sound.output.preferredFormat().channelCount());
    }
    if (!sound.input.isNull())
        device.AudioPrimaryInputDevice = sound.input.description();
}

} // namespace

void DescribeDevice(const QScreen& screen, bool isAudible, DeviceInfo& device) {
    DescribeDisplays(screen, device);
    for (const QInputDevice* input : QInputDevice::devices())
        device.DeviceControllerInfos.push_back({TypeOf(*input), input->name(), inputSource});
    device.GraphicsApiName = GraphicsApiName();
    if (isAudible) // to look for the audio devices takes a while, and a game without sound needs none
        DescribeSound(device);
}
