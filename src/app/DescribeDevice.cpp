#include "app/DescribeDevice.h"

#include "sdk/platform/device/DeviceInfo.h"

#include <QAudioDevice>
#include <QGuiApplication>
#include <QInputDevice>
#include <QMediaDevices>
#include <QQuickWindow>
#include <QScreen>

namespace {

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

void DescribeSound(DeviceInfo& device) {
    for (const QAudioDevice& output : QMediaDevices::audioOutputs())
        device.AudioDevices += output.description();
    const QAudioDevice output = QMediaDevices::defaultAudioOutput();
    const QAudioDevice input = QMediaDevices::defaultAudioInput();
    if (!output.isNull()) {
        device.AudioPrimaryOutputDevice = output.description();
        device.AudioPrimaryOutputChannels = QString::number(output.preferredFormat().channelCount());
    }
    if (!input.isNull())
        device.AudioPrimaryInputDevice = input.description();
}

} // namespace

void DescribeDevice(const QScreen& screen, bool isAudible, DeviceInfo& device) {
    DescribeDisplays(screen, device);
    for (const QInputDevice* input : QInputDevice::devices())
        device.DeviceControllerInfos.push_back({TypeOf(*input), input->name(), QGuiApplication::platformName()});
    device.GraphicsApiName = QQuickWindow::sceneGraphBackend().isEmpty() ? "opengl" : QQuickWindow::sceneGraphBackend();
    if (isAudible) // to look for the audio devices takes a while, and a game without sound needs none
        DescribeSound(device);
}
