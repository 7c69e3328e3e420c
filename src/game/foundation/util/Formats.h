#pragma once

#include <QDateTime>
#include <QString>

#include <chrono>

struct ChipStyle {
    bool HasDollarSign = false;
    bool ShortensFromBillions = false; // else from millions on
};

// How amounts, names and times read, in the player's language.
struct Formats {
    static QString ChipFormat(int64_t amount, ChipStyle style = {}); // 1.234.567 is "1,23 M"
    static QString ChipFormatFullName(int64_t amount);               // "12 thousand"

    static QString DecimalFormat(int64_t number); // "1.234.567"
    static QString RoundFormat(int32_t count);    // "5 rounds"
    static QString LocalizedPriceString(float amount, const QString& currency);

    static QString NameFormat(const QString& name); // "Alpha Beta" is "Alpha B."
    static QString NameFormat(const QString& name, int mostLetters);

    static QString KeepNumbers(QString text); // on the line of the word that follows: "5 March" is not torn

    static QString DateFormat(int64_t millisecondsSince1970); // "31-12-2025", the same day in every country
    static QString LastSeenTimeFormat(const QDateTime& lastSeen);
    static QString CountDownFormat(std::chrono::seconds rest); // "1d 5s "
    static QString FormatTime(int64_t seconds, bool showDays, const QString& dayFormat, const QString& timeFormat);
};
