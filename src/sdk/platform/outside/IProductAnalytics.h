#pragma once

#include <QString>

#include <utility>
#include <variant>
#include <vector>

// Counts what players do.
class IProductAnalytics {
public:
    using Fields = std::vector<std::pair<QString, std::variant<QString, double>>>;

    virtual ~IProductAnalytics() = default;

    virtual void Log(const QString& event, const Fields& fields) = 0;
};
