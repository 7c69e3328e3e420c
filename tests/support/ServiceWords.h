#pragma once

#include "standin/web/WebBackend.h"

// The web service answers a call with the words of a test. What they say is real wire text, so a record that reads
// another name than the service writes is noticed, too. Whatever the game asks for is heard, each request as a whole.
// What goes along with every request is left out, and so are proofs, which the service checks.
//
//     ServiceWords words{application.standin.web};
//     words.said["league/detail"] = R"({"season_number": 12})";
//     …
//     EXPECT_EQ(words.Take({"league/"}), QStringList("GET league/detail/7"));
class ServiceWords {
public:
    explicit ServiceWords(WebBackend& web) : _web(web), _asked(web.asked.size()) {
        _web.server.spoil = [this](HttpResponse& response) { Answer(response); };
    }
    ~ServiceWords() { _web.server.spoil = {}; }
    ServiceWords(const ServiceWords&) = delete;
    ServiceWords& operator=(const ServiceWords&) = delete;

    // The requests since the last call whose paths begin so.
    QStringList Take(const QStringList& calls) {
        const auto isMeant = [&](const QString& request) {
            return std::ranges::any_of(
                calls, [path = request.section(' ', 1)](const QString& call) { return path.startsWith(call); });
        };
        QStringList taken;
        std::ranges::copy_if(_heard, std::back_inserter(taken), isMeant);
        _heard.removeIf(isMeant);
        return taken;
    }

    std::map<QString, QByteArray> said; // by the beginning of the path

private:
    void Answer(HttpResponse& response) {
        if (std::exchange(_asked, _web.asked.size()) == _web.asked.size())
            return; // a report
        _heard += TextOf(_web.last);
        for (const auto& [call, words] : said) {
            if (_web.last.path.startsWith(call))
                response = {200, words};
        }
    }
    static QString TextOf(const HttpRequest& request) {
        static const QStringList known{"client_app_version", "client_os",   "hash", "time",
                                       "timestamp",          "payment_key", "json"};
        QStringList texts{QString::fromLatin1(request.method), request.path};
        for (const auto& [name, value] : request.fields) {
            if (!known.contains(name))
                texts += name + '=' + value;
        }
        return texts.join(' ');
    }

    WebBackend& _web;
    size_t _asked;
    QStringList _heard;
};
