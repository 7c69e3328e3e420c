#include "standin/web/ContentBackend.h"

#include "sdk/core/json/Json.h"

#include <QCryptographicHash>
#include <QDirIterator>
#include <QFile>

namespace {

const QString folder = OKEY_REMOTE_CONTENT;

QByteArray Read(const QString& name) {
    QFile file(folder + '/' + name);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

JsonList FilesOf(const QString& label) {
    JsonList files;
    for (QDirIterator file(folder + '/' + label, QDir::Files, QDirIterator::Subdirectories); file.hasNext();) {
        const QString name = file.next().mid(folder.size() + 1);
        const QByteArray bytes = Read(name);
        const QByteArray hash = QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
        files.push_back(JsonObject{{"name", name}, {"size", bytes.size()}, {"sha256", QString::fromLatin1(hash)}});
    }
    return files;
}

} // namespace

int ContentBackend::AvatarCount() { return static_cast<int>(QDir(folder + "/Avatars").count() - 2); } // . and ..

HttpResponse ContentBackend::Handle(const HttpRequest& request) {
    const QString name = request.path.mid(QString(Path).size());
    if (name.contains(".."))
        return {404};
    if (name.endsWith(".json"))
        return {200, Json::Serialize(FilesOf(name.chopped(5)))};
    const QByteArray bytes = Read(name);
    return bytes.isEmpty() ? HttpResponse{404} : HttpResponse{200, bytes, "application/octet-stream"};
}
