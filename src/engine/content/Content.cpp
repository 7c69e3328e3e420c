#include "engine/content/Content.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QFontDatabase>

QString ContentPath(const QString& name) {
    static const QString folder = [] {
        const QString beside = QCoreApplication::applicationDirPath() + "/content";
        const QString wanted = qEnvironmentVariable("OKEY_CONTENT");
        return !wanted.isEmpty() ? wanted : QDir(beside).exists() ? beside : QString(OKEY_CONTENT);
    }();
    return folder + '/' + name;
}

void LoadFonts() {
    for (QDirIterator fonts(ContentPath("fonts"), {"*.ttf"}); fonts.hasNext();)
        QFontDatabase::addApplicationFont(fonts.next());
}

QUrl Art::url(const QString& name) const {
    return name.isEmpty() ? QUrl() : QUrl::fromLocalFile(ContentPath("art/" + name + ".svg"));
}

#include "moc_Content.cpp"
