#pragma once

#include "game/foundation/logging/CrashReportService.h"

#include <array>
#include <mutex>
#include <string>
#include <string_view>

// Crash reports in files that only the player can read: one for each run that has something to report. A crash of the
// process itself is written while it dies, when no memory can be had and no lock be waited for. So the last lines lie
// ready in a ring.
class CrashFiles : public ICrashReportService {
public:
    explicit CrashFiles(const QString& folder);
    ~CrashFiles() override;

    void SetUser(const QString& userId) override;
    void SetAppVersion(const QString& version) override;
    void LeaveBreadcrumb(const QString& message) override;
    void LogException(const std::exception_ptr& exception) override;

    void CatchSignals(); // the process's own crashes, too

private:
    static void OnSignal(int signal);

    void Write(std::string_view reason) const;
    void DescribeRun();

    std::mutex _lock; // guards all below, but for a dying process
    const std::string _path;
    QString _version;
    QString _user;
    std::array<char, 256> _run{};
    std::array<char, 32 * 1024> _lines{};
    size_t _end = 0; // where the next line begins; the oldest lies behind it
    int _reports = 0;
};
