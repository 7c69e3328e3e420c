#pragma once

#include <string_view>

// The name of a type as C++ writes it, taken at compile time: TypeName<HttpClient>() is "HttpClient".
template <class T> consteval std::string_view TypeName() {
    const std::string_view function = __PRETTY_FUNCTION__; // "std::string_view TypeName() [T = HttpClient]"
    const size_t start = function.find('=') + 2;
    return function.substr(start, function.size() - start - 1);
}
