#pragma once

#include <QString>

#include <chrono>
#include <optional>
#include <vector>

// Requests that are refused on demand, and answers that go astray: those of the game server by their code, web calls by
// their path.
//
//     refusals.Add("8001:3");                   // each request of that code is answered with that error
//     refusals.Add("partner/code:silent:once"); // the next call is not heard at all
//     refusals.Add("partner/code:lost:once");   // the next call is carried out, and its answer gets lost
//     refusals.Add("6020:late");                // that answer comes when nobody waits for it any more
//     refusals.Add("1020:late=3");              // after three seconds
class Refusals {
public:
    static constexpr int32_t Silence = -1;
    static constexpr std::chrono::milliseconds Lost = std::chrono::milliseconds::max();

    bool Add(const QString& words); // false if they make no sense
    std::optional<int32_t> ErrorFor(const QString& request);
    std::chrono::milliseconds DelayOf(const QString& answer); // none as a rule, or `Lost`

private:
    struct Refusal {
        QString Request;
        int32_t Error = 0; // none for an answer that goes astray
        std::chrono::milliseconds Delay{};
        bool IsOnce = false;
    };

    std::optional<Refusal> Take(const QString& request, bool isAnswer);

    std::vector<Refusal> _refusals;
};
