#include "game/player/FeedbackService.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/ContentRecords.h"
#include "game/messages/ProfileMessages.h"
#include "game/player/PelloraDeviceInfo.h"
#include "sdk/platform/device/DeviceInfo.h"

namespace {

QString TextOf(bool isSuccess) { return isSuccess ? "True" : "False"; }

} // namespace

FeedbackService::FeedbackService(GameService& game, WebService& web, const DeviceInfo& device,
                                 Screenshot takeScreenshot)
    : _web(web),
      _device(device),
      _takeScreenshot(std::move(takeScreenshot)) {
    game.On<AutoFeedbackResponse>(lifetime, [this](const AutoFeedbackResponse& wanted) {
        SendGameLog(wanted.UniqueId, wanted.ScreenshotRequested ? _takeScreenshot() : QByteArray());
    });
}

Task<void> FeedbackService::SendGameLog(QString uniqueId, QByteArray screenshot) {
    Logger::Info("[AutoFeedback] Sending auto feedback ...");
    const auto answer = co_await _web.Ask<FeedbackResponse>(
        WebCalls::GameLog, {{"browser_info", _device.DeviceModel + " $" + _device.OperatingSystem},
                            {"type", DeviceTypeExtensions::StrValue(PelloraDeviceInfo::DeviceType)},
                            {"unique_id", uniqueId},
                            {"screenshot_available", !screenshot.isEmpty()}});
    if (!answer || !answer->Success() || answer->log_upload_url.isEmpty()) {
        Logger::Error("[AutoFeedback] Feedback Failure!");
        co_return;
    }
    Logger::Info("[AutoFeedback] Uploading user logs ...");
    const bool isLogSent = co_await _web.Upload(answer->log_upload_url, Logger::GenerateLogsData("", _device),
                                                "text/plain; charset=utf-8");
    Logger::Info("[AutoFeedback] Upload Logs Success: " + TextOf(isLogSent));
    if (screenshot.isEmpty() || answer->screenshot_upload_url.isEmpty())
        co_return;
    Logger::Info("[AutoFeedback] Uploading screenshot ...");
    const bool isPictureSent = co_await _web.Upload(answer->screenshot_upload_url, screenshot, "image/jpeg");
    Logger::Info("[Feedback] Upload Screenshot Success: " + TextOf(isPictureSent));
}
