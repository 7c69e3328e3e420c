#include "engine/content/Content.h"

#include <QCoreApplication>
#include <QDir>

QString ContentPath(const QString& name) {
    static const QString folder = [] {
        const QString beside = QCoreApplication::applicationDirPath() + "/content";
        const QString wanted = qEnvironmentVariable("OKEY_CONTENT");
        return !wanted.isEmpty() ? wanted : QDir(beside).exists() ? beside : QString(OKEY_CONTENT);
    }();
    return folder + '/' + name;
}

QUrl Art::url(const QString& name) const {
    return name.isEmpty() ? QUrl() : QUrl::fromLocalFile(ContentPath("art/" + name + ".svg"));
}

#include "moc_Content.cpp"
