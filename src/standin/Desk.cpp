#include "standin/Desk.h"

#include "sdk/core/util/ExceptionText.h"
#include "standin/game/GameServer.h"

Desk::Desk(GameServer& server) : _server(server), _accounts(server.Accounts()), _random(server.Random()) {}

const Desk::WebAnswer* Desk::AnswerTo(const QString& path) const {
    const auto answer = _web.find(path);
    return answer == _web.end() ? nullptr : &answer->second;
}

const Desk::PlatformAnswer* Desk::PlatformAnswerTo(const QString& path) const {
    const auto answer = _platform.find(path);
    return answer == _platform.end() ? nullptr : &answer->second;
}

std::optional<QString> Desk::Said(const char* option, const char* word) const {
    return _server.Settings().Said(option, word);
}

QString Desk::Name() const { return ReadableName(typeid(*this).name()).section("::", -1); }
