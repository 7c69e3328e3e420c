#pragma once

#include "standin/web/WebBackend.h"

// What the game asks the web service for, each request as a whole: "POST ad/rewarded action=give_reward uid=-1". What
// goes along with every request is left out, and so are proofs, which the service checks.
class WebListener {
public:
    WebListener(WebBackend& web, QStringList paths) : _web(web), _paths(std::move(paths)) {
        web.server.spoil = [this](const HttpResponse&) { Hear(); };
    }
    ~WebListener() { _web.server.spoil = {}; }
    WebListener(const WebListener&) = delete;
    WebListener& operator=(const WebListener&) = delete;

    QStringList Said() { return std::exchange(_said, {}); } // since the last call

private:
    void Hear() {
        const QString path = std::exchange(_web.last.path, {}); // or each later answer would count it again
        if (!_paths.contains(path))
            return;
        QStringList words{QString::fromLatin1(_web.last.method), path};
        static const QStringList known{"client_app_version", "client_os",   "hash", "time",
                                       "timestamp",          "payment_key", "json"};
        for (const auto& [name, value] : _web.last.fields) {
            if (!known.contains(name))
                words += name + '=' + value;
        }
        _said += words.join(' ');
    }

    WebBackend& _web;
    const QStringList _paths;
    QStringList _said;
};
