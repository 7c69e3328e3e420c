/*
 * Sends a player's feedback and the game's log to the web service. `Send` posts the text first;
 * the answer names the addresses to which `Upload` then delivers the log and the screenshot. The
 * game server can also ask for a log by message, which the handler set up in the constructor
 * passes to `SendGameLog`. Both ways share `FieldsWith`, `IsAccepted` and `Upload`.
 */
#include "game/player/FeedbackService.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/ContentCalls.h"
#include "game/foundation/web/ContentRecords.h"
#include "game/messages/ProfileMessages.h"
#include "game/player/PelloraDeviceInfo.h"
#include "sdk/platform/device/DeviceInfo.h"

namespace {

QString TextOf(bool isSuccess) { return isSuccess ? "True" : "False"; }

// An answer without an address for the log counts as refused, because `Upload` uses that address
// without testing it.
bool IsAccepted(const std::optional<FeedbackResponse>& answer, const char* name) {
    if (!answer)
        Logger::Error(QString("[%1] Feedback Error!").arg(name)); // the call has told why
    else if (!answer->Success() || answer->log_upload_url.isEmpty())
        Logger::Error(QString("[%1] Feedback Failure!").arg(name));
    else
        return true;
    return false;
}

} // namespace

FeedbackService::FeedbackService(GameService& game, WebService& web, const DeviceInfo& device,
                                 Screenshot takeScreenshot)
    : _game(game),
      _web(web),
      _device(device),
      _takeScreenshot(std::move(takeScreenshot)) {
    // The handler captures `this`, so the subscription is bound to `lifetime`. The screenshot is
    // taken when the message arrives, before the web call, and only if it was asked for.
    game.On<AutoFeedbackResponse>(lifetime, [this](const AutoFeedbackResponse& wanted) {
        SendGameLog(wanted.UniqueId, wanted.ScreenshotRequested ? _takeScreenshot() : QByteArray());
    });
}

WebFields FeedbackService::FieldsWith(WebFields fields) const {
    fields.emplace_back("browser_info", _device.DeviceModel + " $" + _device.OperatingSystem);
    fields.emplace_back("type", DeviceTypeExtensions::StrValue(PelloraDeviceInfo::DeviceType));
    return fields;
}

Task<bool> FeedbackService::Send(Feedback feedback) {
    Logger::Info(QString("[Feedback] Sending %1 feedback ...").arg(feedback.IsAnonymous ? "anonymous" : "user"));
    // Anonymous feedback has its own web call, and its id is not passed to the game server below.
    // The request only says whether there is a screenshot; the picture itself follows in `Upload`.
    const auto answer =
        co_await _web.Ask<FeedbackResponse>(feedback.IsAnonymous ? WebCalls::AnonymousFeedback : WebCalls::Feedback,
                                            FieldsWith({{"email", feedback.Email},
                                                        {"user_message", feedback.Message},
                                                        {"screenshot_available", !feedback.Screenshot.isEmpty()}}));
    if (!IsAccepted(answer, "Feedback")) {
        // `sent` is raised once for each call that gets through: here for a refusal, or at the end
        // after the uploads.
        sent.Raise(false);
        co_return false;
    }
    // A request that cannot go out would cut the connection of a login that has just begun.
    if (!answer->unique_id.isEmpty() && !feedback.IsAnonymous && _game.IsConnected())
        _game.Send(AutoFeedbackRequest{answer->unique_id});
    co_await Upload(*answer, "Feedback", feedback.Message, feedback.Screenshot);
    // True means that the web service accepted the feedback. `Upload` only logs how the transfers
    // went, so their outcome does not change this.
    sent.Raise(true);
    co_return true;
}

// The arguments are taken by value because the coroutine outlasts the handler that starts it, and
// the message they come from may be gone by then.
Task<void> FeedbackService::SendGameLog(QString uniqueId, QByteArray screenshot) {
    Logger::Info("[AutoFeedback] Sending auto feedback ...");
    const auto answer = co_await _web.Ask<FeedbackResponse>(
        WebCalls::GameLog, FieldsWith({{"unique_id", uniqueId}, {"screenshot_available", !screenshot.isEmpty()}}));
    if (IsAccepted(answer, "AutoFeedback"))
        co_await Upload(*answer, "AutoFeedback", "", screenshot);
}

Task<void> FeedbackService::Upload(FeedbackResponse where, QString name, QString message, QByteArray screenshot) {
    Logger::Info(QString("[%1] Uploading user logs ...").arg(name));
    // The player's words go into the log as well; `SendGameLog` has none and passes an empty text.
    const bool isLogSent = co_await _web.Upload(where.log_upload_url, Logger::GenerateLogsData(message, _device),
                                                "text/plain; charset=utf-8");
    Logger::Info(QString("[%1] Upload Logs Success: %2").arg(name, TextOf(isLogSent)));
    // A picture needs both its bytes and an address. A failed log upload does not hold it back.
    if (screenshot.isEmpty() || where.screenshot_upload_url.isEmpty())
        co_return;
    Logger::Info(QString("[%1] Uploading screenshot ...").arg(name));
    const bool isPictureSent = co_await _web.Upload(where.screenshot_upload_url, screenshot, "image/jpeg");
    Logger::Info("[Feedback] Upload Screenshot Success: " + TextOf(isPictureSent));
}
