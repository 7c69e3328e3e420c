#include "engine/content/Content.h"

#include "engine/content/RemoteContent.h"
#include "engine/panels/ThemeManager.h"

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

namespace {

QString BitmapPath(const QString& name) {
    static const QString beside = ContentPath("bitmaps");
    static const QString folder = QDir(beside).exists() ? beside : QString(OKEY_BITMAPS);
    return folder + '/' + name;
}

} // namespace

void LoadFonts() {
    for (QDirIterator fonts(ContentPath("fonts"), {"*.ttf"}); fonts.hasNext();)
        QFontDatabase::addApplicationFont(fonts.next());
}

// The season's own picture if there is one. Large pictures were turned into bitmaps by the build.
QUrl Art::url(const QString& name) const {
    if (name.isEmpty())
        return {};
    if (name.startsWith("Remote/") || name.startsWith("Static/")) {
        const RemoteContent* remote = RemoteContent::Find();
        const QString file = remote ? remote->FileOf(name) : "";
        return file.isEmpty() ? QUrl() : QUrl::fromLocalFile(file);
    }
    const ThemeManager* theme = ThemeManager::Find();
    const bool isSeason = theme && theme->CurrentTheme() != ThemeType::Default;
    const QString season = isSeason ? '-' + NameOf(theme->CurrentTheme()).toLower() : "";
    QUrl& known = _known[name + season];
    if (known.isEmpty())
        known = Find({name + season, name});
    return known;
}

QUrl Art::Find(const QStringList& names) {
    QString file;
    for (const QString& name : names) {
        for (const QString& each :
             {BitmapPath(name + ".jpg"), BitmapPath(name + ".webp"), file = ContentPath("art/" + name + ".svg")}) {
            if (QFile::exists(each))
                return QUrl::fromLocalFile(each);
        }
    }
    return QUrl::fromLocalFile(file); // if the file is missing, Qt logs it
}

#include "moc_Content.cpp"
