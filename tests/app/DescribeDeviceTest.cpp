#include "app/DescribeDevice.h"

#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/device/DeviceInfo.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QTest>

#include <gtest/gtest.h>

TEST(DescribeDevice, SaysWhatTheServicesKnow) {
    Preferences preferences;
    DeviceInfo device(preferences, "okey", "1.0.0");
    const auto graphics = [&] {
        DescribeDevice(*QGuiApplication::primaryScreen(), false, device);
        return device.GraphicsApiName.toStdString();
    };
    for (const auto& [api, name] : {std::pair(QSGRendererInterface::OpenGL, "open_gl"),
                                    {QSGRendererInterface::Vulkan, "vulkan"},
                                    {QSGRendererInterface::Metal, "metal"},
                                    {QSGRendererInterface::Null, "Unknown"}}) {
        QQuickWindow::setGraphicsApi(api);
        EXPECT_EQ(graphics(), name);
    }
    const std::unique_ptr<QPointingDevice> finger(QTest::createTouchDevice());
    const QQuickWindow window; // in tests it is drawn without a graphics card
    EXPECT_EQ(graphics(), "Unknown");
    EXPECT_FALSE(device.DeviceControllerInfos.empty());
    for (const DeviceControllerInfo& input : device.DeviceControllerInfos)
        EXPECT_EQ(input.ApiMethod, "engine-legacy");
}
