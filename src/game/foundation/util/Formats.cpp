#include "game/foundation/util/Formats.h"

#include "game/foundation/localization/Localization.h"

#include <QRegularExpression>
#include <QTextBoundaryFinder>

namespace {

// Never through the middle of what is seen as one letter: an emoji has several units.
QString Cut(const QString& text, qsizetype mostUnits) {
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    letters.setPosition(mostUnits);
    return text.left(letters.isAtBoundary() ? mostUnits : letters.toPreviousBoundary());
}

QString FirstLetter(const QString& word) {
    return word.left(QTextBoundaryFinder(QTextBoundaryFinder::Grapheme, word).toNextBoundary());
}

} // namespace

QString Formats::DecimalFormat(int64_t number) { return Localization::CurrentCulture().toString(qlonglong(number)); }

QString Formats::RoundFormat(int32_t count) {
    return QString::number(count) + ' ' + Localization::Localized(count == 1 ? "game_round" : "game_rounds");
}

QString Formats::ChipFormat(int64_t amount, ChipStyle style) {
    const int64_t first = style.ShortensFromBillions ? 1'000'000'000 : 1'000'000;
    const QString text = amount >= first
                             ? Localization::CurrentCulture().toString(double(amount) / 1'000'000, 'f', 2) + " M"
                             : DecimalFormat(amount);
    return style.HasDollarSign ? '$' + text : text;
}

QString Formats::ChipFormatFullName(int64_t amount) {
    for (const auto& [unit, key] : {std::pair(int64_t(1'000), "chip_format_full_name_thousands"),
                                    {int64_t(1'000'000), "chip_format_full_name_millions"},
                                    {int64_t(1'000'000'000), "chip_format_full_name_billions"}}) {
        if (amount / unit < 1000)
            return Localization::Localized(key, {QString::number(amount / unit)});
    }
    return QString::number(amount);
}

QString Formats::LocalizedPriceString(float amount, const QString& currency) {
    const QLocale culture = currency == "TRY" ? QLocale("tr_TR") : QLocale("en_US");
    QString number = QString::number(amount, 'f', 2);
    while (number.endsWith('0'))
        number.chop(1);
    if (number.endsWith('.'))
        number.chop(1);
    number.replace('.', culture.decimalPoint());
    return currency == "TRY"   ? QString::fromUtf8("₺") + number
           : currency == "EUR" ? number + QString::fromUtf8("€")
           : currency == "USD" ? '$' + number
                               : number + ' ' + currency;
}

QString Formats::NameFormat(const QString& name) {
    static const QRegularExpression space("\\s");
    QStringList words = name.split(space);
    bool isFirst = true;
    for (QString& word : words) {
        if (!word.isEmpty() && !std::exchange(isFirst, false))
            word = FirstLetter(word) + '.';
    }
    return words.join(' ');
}

QString Formats::NameFormat(const QString& name, int mostLetters) {
    const QString text = NameFormat(name);
    return mostLetters > 0 && text.size() > mostLetters ? Cut(text, mostLetters - 1) : text;
}

QString Formats::KeepNumbers(QString text) {
    static const QRegularExpression gap(R"((?<=\d) (?=\p{L}))");
    return text.replace(gap, QString(QChar::Nbsp));
}

QString Formats::DateFormat(int64_t millisecondsSince1970) {
    return QDateTime::fromMSecsSinceEpoch(millisecondsSince1970, Qt::UTC).toString("dd-MM-yyyy");
}

QString Formats::LastSeenTimeFormat(const QDateTime& lastSeen) {
    const int64_t seconds = lastSeen.secsTo(QDateTime::currentDateTime());
    const int64_t days = seconds / 86'400;
    int64_t count = 1;
    const char* unit = "minutes";
    for (const auto& [value, key] : {std::pair(seconds / 60 % 60, "minutes"),
                                     {seconds / 3600 % 24, "hours"},
                                     {days, "days"},
                                     {days / 30, "months"},
                                     {days / 365, "years"}}) {
        if (value > 0) {
            count = value;
            unit = key;
        }
    }
    return QString::number(count) + ' ' + Localization::Localized(unit) + ' ' + Localization::Localized("ago");
}

QString Formats::CountDownFormat(std::chrono::seconds rest) {
    const int64_t seconds = rest.count();
    QString text;
    for (const auto& [value, key] : {std::pair(seconds / 86'400, "day_abbrv"),
                                     {seconds / 3600 % 24, "hours_abbrv"},
                                     {seconds / 60 % 60, "minute_abbrv"},
                                     {seconds % 60, "second_abbrv"}}) {
        if (value > 0)
            text += QString::number(value) + Localization::Localized(key) + ' ';
    }
    return text;
}

QString Formats::FormatTime(int64_t seconds, bool showDays, const QString& dayFormat, const QString& timeFormat) {
    const int64_t days = seconds / 86'400;
    const int64_t hours = seconds / 3600 % 24;
    if (showDays && days > 0)
        return Localization::Fill(dayFormat, {QString::number(days), QString::number(hours)});
    const auto twoDigits = [](int64_t number) { return QString::number(number).rightJustified(2, '0'); };
    return Localization::Fill(timeFormat, {twoDigits(showDays ? hours : hours + days * 24),
                                           twoDigits(seconds / 60 % 60), twoDigits(seconds % 60)});
}
