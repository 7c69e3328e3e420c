#pragma once

#include "game/messages/Envelope.h"
#include "standin/web/HttpServer.h"

#include <QJsonValue>

#include <map>
#include <random>

// Puts words into the servers' mouths that no honest server says: the ends of a number's range, the id of somebody
// else, an empty list, a text without end. The same seed tells the same lies.
class Liar {
public:
    explicit Liar(uint32_t seed);

    void Spoil(Envelope& message);
    void Spoil(HttpResponse& answer);
    Envelope Invent(); // a message that nobody has asked for

    template <class T> void operator()(const char* name, T& field); // visits the fields of a record

private:
    uint32_t Random(size_t end) { return static_cast<uint32_t>(_random() % end); }
    bool Lies() { return Random(100) < _share; }

    template <class T> void Change(T& value);
    template <class T> void ChangeList(T& list);
    template <class Number> Number AnyNumber();
    QString AnyText();
    QJsonValue Changed(const QJsonValue& value);

    std::mt19937 _random;
    uint32_t _share;                        // of all fields, in percent
    int _longTexts = 0;                     // that this message may still have
    std::vector<int64_t> _numbers{0};       // that were true somewhere: only such ones lead deeper
    std::vector<QString> _texts{"0"};       //
    std::map<int32_t, QByteArray> _records; // what was last said with each code
};
