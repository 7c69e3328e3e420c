#include "app/Liar.h"

#include "game/messages/AllMessages.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {

using SpoilRecord = QByteArray (*)(const QByteArray& record, Liar& liar);

template <class Message> QByteArray SpoilAs(const QByteArray& record, Liar& liar) {
    Message message = RecordCodec<Message>::Unpack(record).value_or(Message());
    message.Fields(liar);
    return RecordCodec<Message>::Pack(message);
}

template <class... Messages> std::map<int32_t, SpoilRecord> SpoilersOf(MessageList<Messages...>) {
    return {{Messages::Code, &SpoilAs<Messages>}...};
}

const std::map<int32_t, SpoilRecord>& Spoilers() {
    static const std::map<int32_t, SpoilRecord> spoilers = SpoilersOf(AllResponses());
    return spoilers;
}

template <class T> void Remember(std::vector<T>& known, const T& value, uint32_t place) {
    constexpr size_t most = 200;
    if (known.size() < most)
        known.push_back(value);
    else
        known[place % most] = value;
}

} // namespace

Liar::Liar(uint32_t seed) : _random(seed), _share(std::array{3U, 10U, 40U}.at(seed % 3)) {}

void Liar::Spoil(Envelope& message) {
    const auto spoiler = Spoilers().find(message.Code);
    if (spoiler == Spoilers().end())
        return;
    _records[message.Code] = message.Record;
    _longTexts = 2;
    message.Record = spoiler->second(message.Record, *this);
}

void Liar::Spoil(HttpResponse& answer) {
    const QJsonDocument truth = QJsonDocument::fromJson(answer.body);
    _longTexts = 2;
    if (truth.isObject())
        answer.body = QJsonDocument(Changed(truth.object()).toObject()).toJson();
    else if (truth.isArray())
        answer.body = QJsonDocument(Changed(truth.array()).toArray()).toJson();
}

Envelope Liar::Invent() {
    const auto any = std::next(Spoilers().begin(), Random(Spoilers().size()));
    _longTexts = 2;
    return {any->first, any->second(_records[any->first], *this)};
}

template <class T> void Liar::operator()(const char* name, T& field) {
    if (std::string_view(name) == "ErrorCode" && Random(10) > 0) // or hardly anything is read any further
        return;
    Change(field);
}

template <class T> void Liar::Change(T& value) {
    if constexpr (Record<T>) {
        value.Fields(*this);
    } else if constexpr (std::is_same_v<T, QString>) {
        if (Lies())
            value = AnyText();
        else
            Remember(_texts, value, Random(1'000));
    } else if constexpr (std::is_same_v<T, bool>) {
        value = value != Lies();
    } else if constexpr (std::is_enum_v<T>) {
        if (Lies())
            value = static_cast<T>(AnyNumber<int32_t>());
    } else if constexpr (std::is_floating_point_v<T>) {
        if (Lies())
            value = std::array<T, 4>{std::numeric_limits<T>::max(), std::numeric_limits<T>::quiet_NaN(), -1, 0}.at(
                Random(4));
    } else if constexpr (std::is_integral_v<T>) {
        if (Lies())
            value = AnyNumber<T>();
        else
            Remember<int64_t>(_numbers, value, Random(1'000));
    } else if constexpr (requires { value.has_value(); }) {
        if (Lies())
            value = value ? T() : T(std::in_place);
        if (value)
            Change(*value);
    } else {
        ChangeList(value);
    }
}

template <class T> void Liar::ChangeList(T& list) {
    if (Lies())
        list.resize(std::array<size_t, 5>{0, 1, list.size() / 2, list.size() + 1, 100}.at(Random(5)));
    for (size_t i = 0; i < list.size(); ++i) {
        typename T::value_type item = list[i];
        Change(item);
        list[i] = item;
    }
}

template <class Number> Number Liar::AnyNumber() {
    using Limits = std::numeric_limits<Number>;
    switch (Random(8)) {
    case 0:
        return Limits::max();
    case 1:
        return Limits::min();
    case 2:
        return 0;
    case 3:
        return static_cast<Number>(-1);
    case 4:
        return static_cast<Number>(Random(20));
    default:
        return static_cast<Number>(_numbers[Random(_numbers.size())]);
    }
}

QString Liar::AnyText() {
    static const QStringList odd{"",
                                 "-1",
                                 "9223372036854775807",
                                 "<img src='file:///etc/passwd'><h1>x",
                                 "{0} {9} %1 %n",
                                 "../../x",
                                 QString(QChar(0xD800)),
                                 QString(3'000, 'W')};
    if (Random(100) == 0 && _longTexts-- > 0)
        return QString(1'000'000, 'i');
    return Random(2) ? odd[Random(static_cast<size_t>(odd.size()))] : _texts[Random(_texts.size())];
}

QJsonValue Liar::Changed(const QJsonValue& value) {
    if (value.isObject()) {
        QJsonObject changed;
        for (const QJsonObject object = value.toObject(); const QString& name : object.keys())
            changed[name] = Changed(object[name]);
        return changed;
    }
    if (value.isArray()) {
        QJsonArray changed;
        for (const QJsonValue& item : value.toArray())
            changed.append(Changed(item));
        return Lies() ? QJsonArray() : changed;
    }
    if (!Lies())
        return value;
    if (value.isBool())
        return !value.toBool();
    if (value.isDouble())
        return static_cast<qint64>(AnyNumber<int64_t>());
    return Random(5) ? QJsonValue(AnyText()) : QJsonValue();
}
