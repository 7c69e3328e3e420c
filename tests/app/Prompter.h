#pragma once

#include "app/Application.h"
#include "support/HeardRequests.h"

// Stands beside the stand-in: tells it what to say in place of its own answers, and notes what the player's game
// asks. Made anew after each login.
class Prompter {
public:
    explicit Prompter(Application& application)
        : requests(*application.standin.games.FindSession(application.client.user.UserId.toLongLong())),
          _application(application) {
        Standin& standin = application.standin;
        standin.web.server.spoil = [this](HttpResponse& answer) { OnAnswer(answer); };
        standin.games.spoil = [this](Envelope& message) {
            if (const auto told = _messages.find(message.Code); told != _messages.end())
                message = told->second;
        };
    }
    ~Prompter() {
        _application.standin.web.server.spoil = nullptr;
        _application.standin.games.spoil = nullptr;
    }
    Prompter(const Prompter&) = delete;
    Prompter& operator=(const Prompter&) = delete;

    // From now on, whenever the client asks for it.
    void Say(const QString& call, const JsonObject& answer) { _answers[call] = Json::Serialize(answer); }
    template <class Response> void Say(const Response& message) { _messages[Response::Code] = Envelope::Of(message); }

    // News, also if the stand-in is to keep its own of this kind to itself.
    template <class Message> void Tell(const Message& message) {
        Standin& standin = _application.standin;
        standin.games.FindSession(_application.client.user.UserId.toLongLong())->socket.Send(Envelope::Of(message));
    }

    // Calls of the web service since the last look, with their own fields.
    QStringList TakeCalls(const QString& beginning) { return Those(std::exchange(_calls, {}), beginning); }

    HeardRequests requests;

private:
    static QStringList Those(QStringList all, const QString& beginning) {
        all.removeIf([&](const QString& each) { return !each.startsWith(beginning); });
        return all;
    }
    void OnAnswer(HttpResponse& answer) {
        const WebBackend& web = _application.standin.web;
        if (std::exchange(_asked, web.asked.size()) == web.asked.size())
            return; // it is the answer to a report, which the web service does not count
        QString call = web.last.path;
        for (const auto& [name, value] : web.last.fields) {
            if (!name.startsWith("client_"))
                call += ' ' + name + '=' + value;
        }
        _calls += call;
        if (const auto told = _answers.find(web.last.path); told != _answers.end() && answer.status == 200)
            answer.body = told->second;
    }

    Application& _application;
    size_t _asked = 0;
    std::map<QString, QByteArray> _answers;
    std::map<int32_t, Envelope> _messages;
    QStringList _calls;
};
