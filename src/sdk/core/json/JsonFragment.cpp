#include "sdk/core/json/JsonFragment.h"

#include "sdk/core/util/StringUtil.h"

#include <cmath>
#include <stdexcept>
#include <string_view>

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool IsHexDigit(char letter) {
    return std::string_view("0123456789abcdefABCDEF").find(letter) != std::string_view::npos;
}
bool IsSpace(char letter) { return std::string_view(" \t\n\r").find(letter) != std::string_view::npos; }

// Unlike in the texts of `Json`, what is not ASCII stays as it is.
QByteArray Escaped(const QString& text) {
    constexpr std::string_view letters = "\"\\bfnrt";
    constexpr std::string_view meanings = "\"\\\b\f\n\r\t";
    QString escaped = "\"";
    for (const QChar each : text) {
        const char16_t unit = each.unicode();
        const size_t known = unit < 127 ? meanings.find(static_cast<char>(unit)) : meanings.npos;
        if (known != meanings.npos)
            (escaped += '\\') += QLatin1Char(letters[known]);
        else if (unit < 32 || (unit >= 127 && unit < 160))
            escaped += "\\u" + QString::number(unit, 16).toUpper().rightJustified(4, '0');
        else
            escaped += each;
    }
    return (escaped + '"').toUtf8();
}

} // namespace

// Copies foreign JSON into a fragment, checks it on the way and leaves out its layout.
class JsonFragment::Splice {
public:
    Splice(JsonFragment& to, const QByteArray& text) : _to(to), _text(text) {}

    void Run() {
        while (_place < _text.size())
            Token(_text[_place]);
        if (_last == ',')
            throw std::invalid_argument(
                StringUtil::Format("Ending comma in serialized JSON string.  String: {0}", _text).toStdString());
    }

private:
    void Token(char letter) {
        if (IsSpace(letter)) {
            ++_place;
        } else if (letter == '"') {
            Expect(!IsAfterValue(), "Unexpected string start in serialized json string at index {0}.  String: {1}");
            Text();
        } else if (letter == '-' || IsDigit(letter)) {
            Expect(!IsAfterValue(), "Unexpected number start in serialized json string at index {0}.  String: {1}");
            Number();
        } else if (letter == ',') {
            Expect(IsAfterValue(), "Unexpected comma in serialized JSON string at index {0}.  String: {1}");
            Copy();
            _to.BreakLine();
        } else if (letter == ':') {
            Expect(_last == '"' && (_to._groups.empty() || _to._groups.back() == '{'),
                   "Unexpected colon not after a string terminator for an object key at index {0}.  String: {1}");
            Copy();
        } else if (letter == '[' || letter == '{') {
            Expect(!IsAfterValue(),
                   letter == '[' ? "Unexpected array start in serialized JSON string at index {0}.  String: {1}"
                                 : "Unexpected object start in serialized JSON string at index {0}.  String: {1}");
            Copy();
            _to._groups.push_back(letter);
            _to.BreakLine();
        } else if (letter == ']' || letter == '}') {
            Close(letter == ']' ? '[' : '{');
        } else {
            Word();
        }
    }

    void Close(char bracket) {
        Expect(!_to._groups.empty() && _to._groups.back() == bracket && _last != ':' && _last != ',',
               bracket == '['
                   ? "Serialized JSON string will unexpectedly terminate an array at index {0}.  String: {1}"
                   : "Serialized JSON string will unexpectedly terminate an object at index {0}.  String: {1}");
        _to._groups.pop_back();
        _to.BreakLine();
        Copy();
    }

    void Word() {
        for (const char* word : {"true", "false", "null"}) {
            if (QByteArrayView(_text).sliced(_place).startsWith(word)) {
                Expect(!IsAfterValue(), "Unexpected token in serialized JSON string at index {0}.  String: {1}");
                for (const char* letter = word; *letter; ++letter)
                    Copy();
                return;
            }
        }
        Expect(false, "Unexpected token in serialized JSON string at index {0}.  String: {1}");
    }

    void Number() {
        bool hasPoint = false;
        bool hasExponent = false;
        Copy();
        while (_place < _text.size()) {
            const char letter = _text[_place];
            if (IsSpace(letter) || letter == ',' || letter == ']' || letter == '}')
                return;
            if (letter == '.') {
                Expect(!hasPoint && !hasExponent,
                       "Serialized json string has an unexpected decimal at index {0}.  String: {1}");
                hasPoint = true;
            } else if (letter == 'e' || letter == 'E') {
                Expect(!hasExponent,
                       "Serialized JSON string has a number with multiple exponents at index {0}.  String: {1}");
                hasExponent = true;
            } else if (letter == '+' || letter == '-') {
                Expect(_last == 'e' || _last == 'E',
                       "Serialized json string has a sign not at beginning or immediately "
                       "after exponent at index {0}.  String: {1}");
            } else {
                Expect(IsDigit(letter), "Unexpected character in serialized JSON string at index {0}.  String: {1}");
            }
            Copy();
        }
    }

    void Text() {
        Copy();
        while (_place < _text.size()) {
            const char letter = _text[_place];
            Expect(static_cast<unsigned char>(letter) >= 32,
                   "Unescaped control character found in JSON string at index {0}.  String: {1}");
            Copy();
            if (letter == '"')
                return;
            if (letter == '\\')
                Escape();
        }
        throw std::invalid_argument(
            StringUtil::Format("String unterminated in serialized JSON string.  String: {0}", _text).toStdString());
    }

    void Escape() {
        const char letter = _place < _text.size() ? _text[_place] : ' ';
        Expect(std::string_view("\"/\\bfnrtu").find(letter) != std::string_view::npos,
               "Unexpected escape sequence in JSON string at index {0}.  String: {1}");
        for (int digit = 1; letter == 'u' && digit <= 4; ++digit)
            Expect(
                _place + digit < _text.size() && IsHexDigit(_text[_place + digit]),
                "Unexpected character where hex digit expected in serialized JSON string at index {0}.  String: {1}");
        Copy();
    }

    void Copy() { _to._text += _last = _text[_place++]; }
    bool IsAfterValue() const {
        return IsDigit(_last) || std::string_view("]}\"el").find(_last) != std::string_view::npos;
    }

    void Expect(bool isFine, const char* message) const {
        if (!isFine)
            throw std::invalid_argument(StringUtil::Format(message, _place, _text).toStdString());
    }

    JsonFragment& _to;
    const QByteArray _text;
    qsizetype _place = 0;
    char _last = ' ';
};

void JsonFragment::ObjectKey(const QString& key) {
    _isKeyWritten = true;
    BeforeValue();
    _text += Escaped(key) + ':';
}

void JsonFragment::WriteSerialized(const QByteArray& text) {
    _isKeyWritten = true; // the text may begin with a key of its own
    BeforeValue();
    Splice(*this, text).Run();
    AfterValue();
}

void JsonFragment::WriteVerbatim(const QByteArray& text) {
    _isKeyWritten = true;
    WriteValue(text);
}

void JsonFragment::WriteText(const QString& text) { WriteValue(Escaped(text)); }

void JsonFragment::WriteNumber(double number, int digits) {
    WriteValue(std::isfinite(number) ? QByteArray::number(number, 'G', digits) : "null");
}

void JsonFragment::WriteValue(const QByteArray& text) {
    BeforeValue();
    _text += text;
    AfterValue();
}

void JsonFragment::Begin(char bracket) {
    BeforeValue();
    _text += bracket;
    _groups.push_back(bracket);
    _isKeyWritten = false;
    BreakLine();
}

void JsonFragment::End(char bracket) {
    const QString kind = bracket == '[' ? "an array" : "an object";
    const QString otherKind = bracket == '[' ? "an object" : "an array";
    if (_groups.empty())
        throw std::logic_error(StringUtil::Format("Attempted to end {0} while not in {0}.", kind).toStdString());
    if (_groups.back() != bracket)
        throw std::logic_error(
            StringUtil::Format("Attempted to end {0} while inside {1}.", kind, otherKind).toStdString());
    _groups.pop_back();
    BreakLine();
    _text += bracket == '[' ? ']' : '}';
    AfterValue();
}

void JsonFragment::BeforeValue() {
    if (!_isKeyWritten && !_groups.empty() && _groups.back() == '{')
        throw std::logic_error("Attempted to write a value when an object key was expected.");
    if (!std::exchange(_isCommaDue, false))
        return;
    _text += ',';
    BreakLine();
}

void JsonFragment::AfterValue() {
    _isCommaDue = true;
    _isKeyWritten = false;
}

void JsonFragment::BreakLine() {
    if (_prettyPrint)
        _text += '\n' + QByteArray(static_cast<qsizetype>(_groups.size()), '\t');
}
