#include "sdk/core/util/StringUtil.h"

#include <QRegularExpression>

#include <cmath>

namespace {

// One place of a text, "{2}", "{2,-10}" or "{2:F1}": the values are texts already, so the format says nothing more.
struct Place {
    size_t index = 0;
    int width = 0;

    static std::optional<Place> Parse(QStringView inner) {
        const QStringView alignment = inner.left(inner.indexOf(u':'));
        const qsizetype comma = alignment.indexOf(u',');
        bool isIndex = false;
        bool isWidth = true;
        Place place{alignment.left(comma).toUInt(&isIndex)};
        if (comma >= 0)
            place.width = alignment.sliced(comma + 1).toInt(&isWidth);
        if (!isIndex || !isWidth || std::abs(place.width) > 1'000'000)
            return std::nullopt;
        return place;
    }
};

} // namespace

std::optional<QString> StringUtil::Fill(QStringView text, std::span<const QString> values) {
    QString filled;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar sign = text[i];
        if (sign != u'{' && sign != u'}') {
            filled += sign;
            continue;
        }
        if (i + 1 < text.size() && text[i + 1] == sign) {
            filled += sign;
            ++i;
            continue;
        }
        const qsizetype end = text.indexOf(u'}', i);
        if (sign == u'}' || end < 0)
            return std::nullopt;
        const auto place = Place::Parse(text.sliced(i + 1, end - i - 1));
        if (!place || place->index >= values.size())
            return std::nullopt;
        const QString& value = values[place->index];
        filled += place->width < 0 ? value.leftJustified(-place->width) : value.rightJustified(place->width);
        i = end;
    }
    return filled;
}

QString StringUtil::FromUtf8(std::string_view text) {
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

QString StringUtil::FromNumber(double number, int digits) {
    if (std::isnan(number))
        return "NaN";
    if (std::isinf(number))
        return number < 0 ? "-Infinity" : "Infinity";
    return QString::number(number, 'G', digits);
}

std::optional<bool> StringUtil::ParseFlag(QStringView text) {
    const QStringView word = text.trimmed();
    if (word.compare(u"true", Qt::CaseInsensitive) == 0)
        return true;
    return word.compare(u"false", Qt::CaseInsensitive) == 0 ? std::optional(false) : std::nullopt;
}

std::optional<double> StringUtil::ParseNumber(QStringView text) {
    static const QRegularExpression form(R"(^\s*[+-]?(\d[\d,]*\.?\d*|\.\d+)([eE][+-]?\d+)?\s*$)");
    if (!form.match(text.toString()).hasMatch())
        return std::nullopt;
    bool isNumber = false;
    const double number = text.toString().remove(',').toDouble(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

float StringUtil::ParseFloat(QStringView text, float otherwise) {
    QString number = text.trimmed().toString().remove(u'\u00a4'); // the sign for any currency
    if (number.startsWith('(') && number.endsWith(')'))
        number = '-' + number.mid(1, number.size() - 2);
    if (number.endsWith('-') || number.endsWith('+'))
        number = number.right(1) + number.chopped(1).trimmed();
    return TryParseInvariant<float>(number).value_or(otherwise);
}
