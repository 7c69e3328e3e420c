#pragma once

#include "engine/content/RemoteContent.h"

// Downloads whole labels, one at a time:
//
//     assets.Add({"Static", "Remote"});
//     assets.StartDownload();
//
// A label is tried four times in all. The queue always comes to its end, whatever became of each label.
class AssetLoadingService : public Single<AssetLoadingService> {
public:
    explicit AssetLoadingService(RemoteContent& content) : _content(content) {}

    void Add(const QStringList& labels);
    void StartDownload();
    Task<bool> IsBundleLoadedAsync(QString label);
    Task<void> PrioritizeAsync(QString label);

    Event<> DownloadQueueComplete;
    Event<QString> DownloadComplete;
    Event<QString, QString> DownloadFailed;  // the label, and why
    Event<QString, double> DownloadProgress; // 0 to 1

private:
    struct Waiting {
        QString label;
        size_t priority; // the lowest goes first; of equal ones the label that was added first
    };

    void Enqueue(const QString& label, size_t priority);
    QString TakeFirst();
    Task<void> DownloadQueue();
    Task<QString> Download(QString label);
    void End(const QString& label, const QString& error);

    RemoteContent& _content;
    std::vector<Waiting> _queue;
    std::map<QString, int> _retries;
    bool _isDownloading = false;

public:
    Lifetime lifetime;
};
