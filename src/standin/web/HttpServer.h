#pragma once

#include "sdk/core/Task.h"

#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>

#include <functional>
#include <map>

struct HttpRequest {
    QByteArray method;
    QString path;                             // without the first slash
    QByteArray query;                         // as it was sent
    std::map<QString, QString> fields;        // of the address and of a form
    std::map<QByteArray, QByteArray> headers; // small letters
    QByteArray body;

    QString Field(const QString& name) const {
        const auto field = fields.find(name);
        return field == fields.end() ? QString() : field->second;
    }
};

struct HttpResponse {
    static constexpr int NoAnswer = 0;

    int status = 200;
    QByteArray body;
    QByteArray type = "application/json";
    std::chrono::milliseconds delay{}; // after which it is sent
    QByteArray errorCategory{};        // by which the platform gives its reason
};

// HTTP on loopback, as much of it as the client speaks.
class HttpServer {
public:
    using Handler = std::function<HttpResponse(const HttpRequest& request)>;

    explicit HttpServer(Handler handler);
    ~HttpServer();

    QString Url() const { return "http://127.0.0.1:" + QString::number(_listener.serverPort()); }

    // Faults on demand.
    bool isSilent = false;   // hears everything and answers nothing
    bool isRefusing = false; // closes each connection at once
    std::function<void(HttpResponse& response)> spoil;

private:
    void Read(QTcpSocket& socket, QByteArray& unread);
    Task<void> WriteLater(QPointer<QTcpSocket> socket, HttpResponse response);

    Handler _handler;
    QTcpServer _listener;

public:
    Lifetime lifetime;
};
