#pragma once

#include <QDateTime>
#include <QString>

#include <chrono>

// How amounts, names and times read, in the player's language.
struct Formats {
    // 1.234.567 is "1,23 M" unless it is to be shown in full. `billionExtends` shortens from a billion on.
    static QString ChipFormat(int64_t amount, bool showDollarSign = false, bool showFullNumber = false,
                              bool billionExtends = false);
    static QString ChipFormatFullName(int64_t amount); // "12 thousand"

    static QString DecimalFormat(int64_t number);
    static QString RoundFormat(int32_t count); // "5 rounds"
    static QString LocalizedPriceString(float amount, const QString& currency);

    static QString NameFormat(const QString& name); // "Alpha Beta" is "Alpha B."
    static QString NameFormat(const QString& name, int mostLetters);

    static QString LastSeenTimeFormat(const QDateTime& lastSeen);
    static QString CountDownFormat(std::chrono::seconds rest); // "1d 5s "
    static QString FormatTime(int64_t seconds, bool showDays, const QString& dayFormat, const QString& timeFormat);
};
