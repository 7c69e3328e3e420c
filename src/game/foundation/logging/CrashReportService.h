#pragma once

#include <QString>

#include <exception>
#include <memory>

// What takes crash reports: a service of the maker, or files on this device.
class ICrashReportService {
public:
    ICrashReportService() = default;
    ICrashReportService(const ICrashReportService&) = delete;
    ICrashReportService& operator=(const ICrashReportService&) = delete;
    virtual ~ICrashReportService() = default;

    virtual void SetUser(const QString& userId) = 0;
    virtual void SetAppVersion(const QString& version) = 0;
    virtual void LeaveBreadcrumb(const QString& message) = 0; // from any thread
    virtual void LogException(const std::exception_ptr& exception) = 0;
};

// The crash reports of the game. A report takes along the log lines that led up to it, and everything that was thrown
// up to an entry of the main thread is reported by itself. Before `Init` nothing is kept.
class CrashReportService {
public:
    static void Init(std::unique_ptr<ICrashReportService> service); // once, after the log

    static void SetUser(const QString& userId);
    static void LogException(const std::exception_ptr& exception); // one that was caught
};
