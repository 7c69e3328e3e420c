#include "standin/web/HttpServer.h"

#include "sdk/core/FrameClock.h"
#include "sdk/core/Undo.h"
#include "sdk/platform/http/WebTraffic.h"

#include <QTcpSocket>
#include <QUrlQuery>

#include <memory>

namespace {

constexpr qsizetype longestRequest = 16 * 1024 * 1024;

void AddFields(std::map<QString, QString>& fields, QByteArray text) {
    const QUrlQuery query(QString::fromUtf8(text.replace('+', "%20")));
    for (const auto& [name, value] : query.queryItems(QUrl::FullyDecoded))
        fields.emplace(name, value);
}

// Nothing as long as a part of the request is missing.
std::optional<HttpRequest> Take(QByteArray& unread) {
    const qsizetype head = unread.indexOf("\r\n\r\n");
    if (head < 0)
        return std::nullopt;
    const QByteArrayList lines = unread.left(head).split('\n');
    HttpRequest request;
    for (const QByteArray& line : lines.sliced(1)) {
        const qsizetype colon = line.indexOf(':');
        request.headers[line.left(colon).toLower()] = line.mid(colon + 1).trimmed();
    }
    const qsizetype length = request.headers["content-length"].toLongLong();
    if (length < 0 || length > longestRequest || unread.size() < head + 4 + length)
        return std::nullopt;
    const QByteArrayList words = lines.front().split(' ');
    const QByteArray target = words.value(1);
    request.method = words.front();
    request.path = QUrl::fromPercentEncoding(target.split('?').front().mid(1));
    request.body = unread.mid(head + 4, length);
    if (target.contains('?'))
        request.query = target.mid(target.indexOf('?') + 1);
    AddFields(request.fields, request.query);
    if (request.headers["content-type"].startsWith("application/x-www-form-urlencoded"))
        AddFields(request.fields, request.body);
    unread.remove(0, head + 4 + length);
    return request;
}

void Write(QTcpSocket& socket, const HttpResponse& response) {
    const QByteArray& category = response.errorCategory;
    socket.write("HTTP/1.1 " + QByteArray::number(response.status) + " OK\r\nContent-Type: " + response.type
                 + (category.isEmpty() ? "" : "\r\nERROR-CATEGORY: " + category)
                 + "\r\nContent-Length: " + QByteArray::number(response.body.size()) + "\r\n\r\n" + response.body);
}

} // namespace

HttpServer::HttpServer(Handler handler) : _handler(std::move(handler)) {
    QObject::connect(&_listener, &QTcpServer::newConnection, &_listener, [this] {
        QTcpSocket* socket = _listener.nextPendingConnection();
        if (isRefusing)
            return socket->abort();
        const auto unread = std::make_shared<QByteArray>();
        QObject::connect(socket, &QTcpSocket::readyRead, socket, [this, socket, unread] { Read(*socket, *unread); });
        QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    });
    _listener.listen(QHostAddress::LocalHost);
}

HttpServer::~HttpServer() { _listener.close(); }

void HttpServer::Read(QTcpSocket& socket, QByteArray& unread) {
    if (isRefusing)
        return socket.abort();
    unread += socket.readAll();
    while (const auto request = Take(unread)) {
        HttpResponse response = isSilent ? HttpResponse{HttpResponse::NoAnswer} : _handler(*request);
        if (spoil)
            spoil(response);
        if (response.status == HttpResponse::NoAnswer) {
            WebTraffic::Hold(); // the client's clock must not wait for this answer
            QObject::connect(&socket, &QTcpSocket::disconnected, &socket, [] { WebTraffic::Release(); });
            continue;
        }
        if (response.delay.count() > 0)
            WriteLater(&socket, response);
        else
            Write(socket, response);
    }
}

Task<void> HttpServer::WriteLater(QPointer<QTcpSocket> socket, HttpResponse response) {
    WebTraffic::Hold(); // the client's clock must not wait for this answer
    const Undo release([] { WebTraffic::Release(); });
    co_await Delay(response.delay);
    if (socket)
        Write(*socket, response);
}
