#pragma once

#include <QString>
#include <QVersionNumber>

#include <vector>

struct PackageVersionIdentifier {
    QVersionNumber Version;
    QString Id; // two letters, by which analytics knows the package
    QString Name = {};
};

struct ReleaseInfo {
    explicit ReleaseInfo(std::vector<PackageVersionIdentifier> packages); // of the highest version among them

    QString VersionStatString() const; // "2024-1-0"
    QString PackageStatString() const; // "AU-2024.1.0;BK-1.0.8", by id

    QVersionNumber QemVersion;
    std::vector<PackageVersionIdentifier> Packages;
};

// Which packages this SDK is made of, for telemetry.
class QemReleaseInfo {
public:
    static ReleaseInfo GetInfo();

    // By the package's namespace, such as "Corvane.Core.Net"; empty if there is no such package.
    static QString GetPackageId(const QString& packageName);
};
