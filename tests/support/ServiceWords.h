#pragma once

#include "standin/web/WebBackend.h"

// The web service answers a call with the words of a test. What they say is real wire text, so a record that reads
// another name than the service writes is noticed, too.
//
//     ServiceWords words{application.standin.web};
//     words.said["league/detail"] = R"({"season_number": 12})";
//     …
//     EXPECT_EQ(words.heard["league/detail"].path, "league/detail/7");
class ServiceWords {
public:
    explicit ServiceWords(WebBackend& web) : _web(web), _asked(web.asked.size()) {
        _web.server.spoil = [this](HttpResponse& response) { Answer(response); };
    }
    ~ServiceWords() { _web.server.spoil = {}; }
    ServiceWords(const ServiceWords&) = delete;
    ServiceWords& operator=(const ServiceWords&) = delete;

    std::map<QString, QByteArray> said;   // by the beginning of the path
    std::map<QString, HttpRequest> heard; // the latest request of each call that was answered so

private:
    void Answer(HttpResponse& response) {
        if (std::exchange(_asked, _web.asked.size()) == _web.asked.size())
            return; // a report
        for (const auto& [call, words] : said) {
            if (_web.last.path.startsWith(call)) {
                response = {200, words};
                heard[call] = _web.last;
            }
        }
    }

    WebBackend& _web;
    size_t _asked;
};
