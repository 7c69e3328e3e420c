#pragma once

#include "sdk/analytics/SharedState.h"

// How long the player plays: from the start to the end, without long absences. The end is noted about once a minute, so
// a session whose process has died goes on if the game comes back soon, and is told at the next start if not.
class PlaySession {
public:
    explicit PlaySession(SharedState& state) : _state(state) {}

    bool Begin(); // false if the one before goes on
    void Pause();
    void Resume();              // a new one after a long absence
    void Renew(bool isOffline); // another player, or another mode of play
    void End();
    void OnHeartBeat();
    void OnInteractive() { _activeSince = _state.Now(); } // for the first time in this session
    void Save();                                          // the process may die
    void SaveSoon();
    int64_t Length() const { return _start == 0 ? 0 : _state.Now() - _start; } // in milliseconds; 0 before the first

private:
    struct Noted {
        int64_t Start = 0;
        int64_t ActiveSince = 0;
        int64_t End = 0;
        QString Id;
    };

    void Note();
    Noted TakeNote();
    void Start(const char* how);
    void Tell(bool isNormal, const Noted& ended) const;
    void Count(int64_t value, const char* kingdom, const char* phylum, const QString& id, int64_t time = 0) const;

    SharedState& _state;

    // In milliseconds since 1970, 0 for none.
    int64_t _start = 0;
    int64_t _activeSince = 0;
    int64_t _inSightSince = 0; // since the start, or since the last time in the background
    int64_t _pausedAt = 0;
    int64_t _nextNote = 0;
};
