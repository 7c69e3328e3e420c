#include "game/foundation/logging/CrashReportService.h"

#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "sdk/core/Guard.h"

namespace {

// Never deleted: other threads may log until the very end.
ICrashReportService* installed = nullptr;

} // namespace

void CrashReportService::Init(std::unique_ptr<ICrashReportService> service) {
    installed = service.release();
    installed->SetAppVersion(QString("v%1(%2)").arg(BuildInfo::Version(), BuildInfo::BuildNumber()));
    Logger::Subscribe([](LogLevel, const QString& line) { installed->LeaveBreadcrumb(line); });
    ReportFailuresTo(&CrashReportService::LogException);
}

void CrashReportService::SetUser(const QString& userId) {
    if (installed)
        installed->SetUser(userId);
}

void CrashReportService::LogException(const std::exception_ptr& exception) {
    if (installed)
        installed->LogException(exception);
}
