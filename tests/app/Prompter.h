#pragma once

#include "app/HeardRequests.h"

// Stands beside the game server: tells it what to say in place of its own answers, and hears what the player's game
// asks. Made anew after each login.
class Prompter {
public:
    explicit Prompter(Application& application) : requests(application), _application(application) {
        Standin& standin = application.standin;
        standin.games.spoil = [this](Envelope& message) {
            if (const auto told = _messages.find(message.Code); told != _messages.end())
                message = told->second;
        };
    }
    ~Prompter() { _application.standin.games.spoil = nullptr; }
    Prompter(const Prompter&) = delete;
    Prompter& operator=(const Prompter&) = delete;

    // From now on, whenever the client asks for it.
    template <class Response> void Say(const Response& message) { _messages[Response::Code] = Envelope::Of(message); }

    // News, also if the stand-in is to keep its own of this kind to itself.
    template <class Message> void Tell(const Message& message) {
        Standin& standin = _application.standin;
        standin.games.FindSession(_application.client.user.UserId.toLongLong())->socket.Send(Envelope::Of(message));
    }

    HeardRequests requests;

private:
    Application& _application;
    std::map<int32_t, Envelope> _messages;
};
