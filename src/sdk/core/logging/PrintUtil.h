#pragma once

#include "sdk/core/util/StringUtil.h"

#include <QStringList>

#include <ranges>

namespace Dresk {

// How values read in log lines: as their own text, a list as "[ { a } { b } ]", a map as "[ { a=1 }, { b=2 } ]".
class PrintUtil {
public:
    template <class T> static QString ConvertToString(const T& value) {
        try {
            return TextOf(value);
        } catch (...) {
            return "(exceptionThrown)";
        }
    }

private:
    template <class T> static QString TextOf(const T& value) {
        if constexpr (std::is_convertible_v<const T&, QString> || std::is_convertible_v<const T&, std::string_view>)
            return StringUtil::ToStringInvariant(value);
        else if constexpr (std::is_same_v<T, std::exception_ptr>)
            return StringUtil::ToStringInvariant(value);
        else if constexpr (std::is_invocable_v<const T&>)
            return TextOf(value());
        else if constexpr (requires { static_cast<bool>(value), *value; })
            return value ? TextOf(*value) : "(null)";
        else if constexpr (requires { typename T::mapped_type; })
            return MapText(value);
        else if constexpr (std::ranges::range<const T>)
            return ListText(value);
        else
            return StringUtil::ToStringInvariant(value);
    }

    template <class List> static QString ListText(const List& list) {
        QString text = "[ ";
        for (const auto& item : list)
            text += "{ " + ConvertToString(item) + " } ";
        return text + ']';
    }

    template <class Map> static QString MapText(const Map& map) {
        QStringList entries;
        for (const auto& [key, value] : map)
            entries += "{ " + StringUtil::ToStringInvariant(key) + '=' + ConvertToString(value) + " }";
        return "[ " + entries.join(", ") + " ]";
    }
};

} // namespace Dresk
