#include "standin/Desk.h"

#include "sdk/core/util/ExceptionText.h"
#include "standin/game/GameServer.h"

bool DeskWord::Allows(const QString& value) const {
    const QString values = Word.section(':', 1);
    bool isNumber = false;
    if (values == "NUMBER")
        return value.toLongLong(&isNumber) >= 0 && isNumber;
    return values.isEmpty() ? value.isEmpty() : values.split('|').contains(value);
}

QString SayToDesks(StandinSettings& settings, const QString& option, const QString& words) {
    const std::vector<DeskWord> known = WordsOfDesks();
    for (const QString& said : words.split(',', Qt::SkipEmptyParts)) {
        const QString name = said.section(':', 0, 0);
        const QString value = said.section(':', 1);
        if (std::ranges::none_of(known, [&](const DeskWord& word) {
                return word.Option == option && word.Name() == name && word.Allows(value);
            }))
            return said;
        settings.Words[{option, name}] = value;
    }
    return "";
}

Desk::Desk(GameServer& server) : _server(server), _accounts(server.Accounts()), _random(server.Random()) {}

const Desk::WebAnswer* Desk::AnswerTo(const QString& path) const {
    const auto answer = _web.find(path);
    return answer == _web.end() ? nullptr : &answer->second;
}

std::optional<QString> Desk::Said(const char* option, const char* word) const {
    return _server.Settings().Said(option, word);
}

QString Desk::Name() const { return ReadableName(typeid(*this).name()).section("::", -1); }
