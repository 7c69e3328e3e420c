#pragma once

// How many requests to this device are under way, and how many of them its own server keeps waiting on purpose. Only
// tests look: their clock stands still while an answer is due.
class WebTraffic {
public:
    static void Begin() { ++_requests; }
    static void End() {
        --_requests;
        ForgetGivenUp();
    }
    static void Hold() {
        ++_held;
        ForgetGivenUp();
    }
    static void Release() { --(_givenUp > 0 ? _givenUp : _held); }

    static bool IsQuiet() { return _requests <= _held || _held >= connections; }

private:
    // The server notices only later that nobody waits for an answer any more. Until then it must not count for the next
    // request, whose answer is due.
    static void ForgetGivenUp() {
        if (_held > _requests) {
            --_held;
            ++_givenUp;
        }
    }

    static constexpr int connections = 6; // of Qt to a server: with all of them held, the next request waits here

    static inline int _requests = 0;
    static inline int _held = 0;
    static inline int _givenUp = 0; // held for nobody
};
