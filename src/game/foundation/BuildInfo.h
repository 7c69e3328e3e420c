#pragma once

#include <QString>

// Which build this is.
struct BuildInfo {
    static QString Version();     // "1.0.0"
    static QString BuildNumber(); // "100"
    static constexpr auto ClientOs = "android";
#ifdef NDEBUG
    static constexpr bool IsForDevelopment = false;
#else
    static constexpr bool IsForDevelopment = true;
#endif
};
