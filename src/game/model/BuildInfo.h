#pragma once

#include <QString>

// Which build this is.
struct BuildInfo {
    static QString Version();     // "1.0.0"
    static QString BuildNumber(); // "100"
    static constexpr auto ClientOs = "android";
};
