#include "engine/content/AssetLoadingService.h"

#include "game/foundation/Logger.h"
#include "sdk/platform/device/DeviceInfo.h"

namespace {

constexpr int maxRetries = 3;

} // namespace

void AssetLoadingService::Add(const QStringList& labels) {
    for (const QString& label : labels) {
        if (!label.isEmpty())
            Enqueue(label, _queue.size());
    }
}

void AssetLoadingService::Enqueue(const QString& label, size_t priority) {
    if (std::ranges::find(_queue, label, &Waiting::label) == _queue.end())
        _queue.push_back({label, priority});
}

QString AssetLoadingService::TakeFirst() {
    const auto first = std::ranges::min_element(_queue, {}, &Waiting::priority);
    const QString label = first->label;
    _queue.erase(first);
    return label;
}

void AssetLoadingService::StartDownload() {
    if (_isDownloading || _queue.empty())
        return Logger::Info(QString("[AssetLoadingService]::DownloadNext _isDownloading: %1 downloadQueueCount %2")
                                .arg(_isDownloading ? "True" : "False")
                                .arg(_queue.size()));
    DownloadQueue();
}

Task<void> AssetLoadingService::DownloadQueue() {
    _isDownloading = true;
    while (!_queue.empty()) {
        const QString label = TakeFirst();
        const QString error = co_await Download(label);
        End(label, error);
    }
    _isDownloading = false;
    Logger::Info("[AssetLoadingService]::IterateDownloadInternalAsync Download Queue Completed");
    DownloadQueueComplete.Raise();
}

// An error that is thrown is a failure like any other, so that the queue goes on: the login waits for its end.
Task<QString> AssetLoadingService::Download(QString label) {
    Logger::Info("[AssetLoadingService]::DownloadInternalAsync Label: " + label);
    const Task<QString> download = _content.Download(label);
    while (!download.HasEnded()) {
        DownloadProgress.Raise(label, _content.Progress());
        co_await NextFrame();
    }
    try {
        co_return co_await download;
    } catch (const std::exception& error) {
        co_return QString::fromUtf8(error.what());
    }
}

void AssetLoadingService::End(const QString& label, const QString& error) {
    if (error.isEmpty()) {
        Logger::Info("[AssetLoadingService]::DownloadInternalAsync Successfully downloaded: " + label);
        return DownloadComplete.Raise(label);
    }
    if (_retries[label] < maxRetries) {
        ++_retries[label];
        Logger::Warn("[AssetLoadingService]::DownloadInternalAsync Retrying: " + label + ", status:" + error);
        return Enqueue(label, 0);
    }
    Logger::Warn("[AssetLoadingService]::DownloadInternalAsync Failed to download label: " + label + ", status:" + error
                 + " Connection: " + DeviceInfo::ConnectionType());
    DownloadFailed.Raise(label, error);
}

Task<bool> AssetLoadingService::IsBundleLoadedAsync(QString label) {
    co_return co_await _content.RemainingSize(label) == 0;
}

Task<void> AssetLoadingService::PrioritizeAsync(QString label) {
    if (label.isEmpty())
        co_return;
    if (co_await IsBundleLoadedAsync(label))
        co_return Logger::Info("[AssetLoadingService]::PrioritizeAsync label: " + label + " is already downloaded");
    const auto waiting = std::ranges::find(_queue, label, &Waiting::label);
    if (waiting != _queue.end())
        waiting->priority = 0;
}
