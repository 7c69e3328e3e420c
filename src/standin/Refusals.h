#pragma once

#include <QString>

#include <optional>
#include <vector>

// Requests that are refused on demand: those of the game server by their code, web calls by their path.
//
//     refusals.Add("8001:3");                   // each request of that code is answered with that error
//     refusals.Add("partner/code:silent:once"); // the next call is not answered at all
class Refusals {
public:
    static constexpr int32_t Silence = -1;

    bool Add(const QString& words); // false if nobody can understand them
    std::optional<int32_t> ErrorFor(const QString& request);

private:
    struct Refusal {
        QString Request;
        int32_t Error = 0;
        bool IsOnce = false;
    };

    std::vector<Refusal> _refusals;
};
