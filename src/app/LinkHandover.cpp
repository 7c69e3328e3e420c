#include "app/LinkHandover.h"

#include "sdk/core/storage/DataFolder.h"

#include <QDir>
#include <QLocalSocket>

namespace {

constexpr int patience = 1000; // ms, for a game on the same computer
constexpr qint64 longestLink = 4096;

QString Address() {
    QDir().mkpath(DataFolder());
    return DataFolder() + "/links";
}

} // namespace

LinkHandover::LinkHandover() {
    _server.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&_server, &QLocalServer::newConnection, &_server, [this] { Read(); });
    QLocalSocket other;
    other.connectToServer(Address());
    if (other.waitForConnected(patience))
        return;
    QLocalServer::removeServer(Address()); // of a game that was killed
    _server.listen(Address());
}

bool LinkHandover::Give(const QString& link) {
    QLocalSocket game;
    game.connectToServer(Address());
    if (!game.waitForConnected(patience))
        return false;
    game.write(link.toUtf8());
    return game.waitForBytesWritten(patience);
}

void LinkHandover::Read() {
    QLocalSocket* socket = _server.nextPendingConnection();
    socket->setReadBufferSize(longestLink);
    QObject::connect(socket, &QLocalSocket::disconnected, socket, [this, socket] {
        const QString link = QString::fromUtf8(socket->readAll());
        socket->deleteLater();
        if (!link.isEmpty())
            received.Raise(link);
    });
}
