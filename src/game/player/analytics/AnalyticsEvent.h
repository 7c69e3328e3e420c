#pragma once

#include "sdk/core/util/StringUtil.h"

#include <QStringList>

// Something that a player has seen or done. By custom the kingdom is what happened ("seen", "click", "open"), and the
// genus is `Analytics::GetUserInfo()`.
struct AnalyticsEvent {
    QString Counter; // the feature: "play_now", "league", "purchase"
    int64_t Value = 0;
    QString Attribute;
    QString Kingdom;
    QString Phylum;
    QString Class;
    QString Family;
    QString Genus;

    QString ToString() const {
        return QString(" Counter = %1\n Value = %2\n Attribute = %3\n Kingdom = %4\n Phylum = %5\n Class = %6\n"
                       " Family = %7\n Genus = %8\n")
            .arg(Counter, QString::number(Value), Attribute, Kingdom, Phylum, Class, Family, Genus);
    }
};

// Several values in one field: EventUnit().Add(5).Add(std::nullopt).Add("x") is "5::x".
class EventUnit {
public:
    template <class T> EventUnit& Add(const T& value) {
        if constexpr (std::is_same_v<T, std::nullopt_t>)
            _values += QString();
        else if constexpr (requires { value.has_value(); })
            _values += value ? StringUtil::ToStringInvariant(*value) : QString();
        else
            _values += StringUtil::ToStringInvariant(value);
        return *this;
    }

    QString ToString() const { return _values.join(':'); }
    operator QString() const { return ToString(); }

private:
    QStringList _values;
};
