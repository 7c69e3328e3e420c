#include "sdk/core/container/QemReleaseInfo.h"

#include <QStringList>

#include <algorithm>

namespace {

constexpr auto currentQemVersion = "2024.1.0";

struct PackageInfo {
    const char* Id;
    const char* PackageName;
    const char* PackageVersion = currentQemVersion;
};

constexpr PackageInfo packages[] = {
    {"AU", "Corvane.Core.CustomCoroutines"},
    {"AV", "Corvane.Core.CustomCoroutines.Engine"},
    {"AW", "Corvane.Core.ErrorHandling"},
    {"AX", "Corvane.Core.JsonUtil"},
    {"BA", "Corvane.Core.Net"},
    {"BB", "Corvane.Core.Net.Engine"},
    {"BD", "Corvane.Core.Platform"},
    {"BE", "Corvane.Core.Platform.Engine"},
    {"BF", "Corvane.Core"},
    {"BG", "Corvane.Core.Tasks"},
    {"BH", "Corvane.Core.Tasks.Engine"},
    {"BI", "Corvane.Core.Util"},
    {"BJ", "Corvane.Core.EngineUtil"},
    {"BK", "Corvane.Core.WebSocket", "1.0.8"},
    {"BL", "Corvane.Core.WebSocket.Engine", "1.0.5"},
    {"BM", "Corvane.Core.Dresk"},
    {"BN", "Corvane.Core.Dresk.Engine"},
    {"BV", "Corvane.Metrics.Analytics"},
    {"CH", "Corvane.Payments.IAP"},
    {"CI", "Corvane.Qem.Services.Common"},
    {"CN", "Corvane.Qem.Services.Yarb"},
    {"CV", "Corvane.Qem.Services.Log"},
    {"DB", "Corvane.Qem.Services.Track"},
};

} // namespace

ReleaseInfo::ReleaseInfo(std::vector<PackageVersionIdentifier> packages) : Packages(std::move(packages)) {
    std::ranges::sort(Packages, {}, &PackageVersionIdentifier::Id);
    for (const PackageVersionIdentifier& package : Packages)
        QemVersion = std::max(QemVersion, package.Version);
    if (QemVersion.isNull())
        QemVersion = QVersionNumber::fromString(currentQemVersion);
}

QString ReleaseInfo::VersionStatString() const {
    return QString("%1-%2-%3")
        .arg(QemVersion.majorVersion())
        .arg(QemVersion.minorVersion())
        .arg(QemVersion.microVersion());
}

QString ReleaseInfo::PackageStatString() const {
    QStringList texts;
    for (const PackageVersionIdentifier& package : Packages)
        texts += package.Id + '-' + package.Version.toString();
    return texts.join(';');
}

ReleaseInfo QemReleaseInfo::GetInfo() {
    std::vector<PackageVersionIdentifier> found;
    for (const PackageInfo& package : packages)
        found.push_back(
            {QVersionNumber::fromString(QLatin1String(package.PackageVersion)), package.Id, package.PackageName});
    return ReleaseInfo(std::move(found));
}

QString QemReleaseInfo::GetPackageId(const QString& packageName) {
    const auto* package = std::ranges::find(packages, packageName, &PackageInfo::PackageName);
    return package == std::end(packages) ? "" : package->Id;
}
